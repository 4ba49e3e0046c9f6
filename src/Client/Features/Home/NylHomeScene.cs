namespace Oxnyl.Client;

/// <summary>
/// A plot on the sea floor, where players walk but do not fight: a home, or a custom scene. What stands on it is shown by its view's <see cref="Yard"/>.
/// </summary>
[Serves(ZqSceneType.LandScene, ZqSceneType.CustomSceneEdit, ZqSceneType.CustomSceneFight)]
public sealed class NylHomeScene : NylBattleScene
{
    public const int YardView = 361031;

    static NylUiMgr Views => NylUiMgr.Instance;

    public override void PreLoadView()
    {
        Views.Clear();
        Views.PreLoadUI(YardView);
    }

    /// <summary>The view waits until the servers know the player here, as it asks them what stands in the room.</summary>
    public override void OnLoadSuccessful() { }

    public override void ShowView(params object[] args) => Views.Show(YardView);
}
