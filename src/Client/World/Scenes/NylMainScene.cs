using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The lobby: a place to look at behind the lobby's view. Nobody walks about in it.</summary>
[Serves(ZqSceneType.LobbyScene)]
public sealed class NylMainScene : NylSceneEmpty
{
    /// <summary>Opened from the lobby, so they are there when the player asks for them.</summary>
    static readonly int[] nextViews = [3031, 39031, 52031, 43031];

    bool loadView;

    static NylUiMgr Views => NylUiMgr.Instance;

    public override void PreLoadView()
    {
        loadView = false;
        Views.Clear();
        Views.PreLoadUI(ViewIds.Lobby);
    }

    public override void OnEnter(NylUnit? player)
    {
        IsEnter = IsFinish = true;
        World.Current.Drawing.Fog?.Enabled = false;
    }

    public override void ShowView(params object[] args)
    {
        if (loadView)
            return;
        loadView = true;
        Views.Show(ViewIds.Lobby);
    }

    public override void OnEnterSuccessful()
    {
        foreach (int view in nextViews)
            Views.PreLoadUI(view);
    }
}
