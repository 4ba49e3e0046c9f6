using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Shows who is talking.</summary>
[ForScripts]
public sealed class NylUiTalkModelShow : ModelShelf
{
    internal override ExhibitionModelType StageType => ExhibitionModelType.NPC;

    static int PlayerId => NylGameCore.Instance!.PlayerId;

    [ForOthers]
    public void LoadShowNpcModel(int id, bool repeat) => Exhibition.SwitchExhibition(StageType);

    [ForOthers]
    public void LoadShowRoleModel()
    {
        Exhibition.SwitchExhibition(StageType);
        if (Config_UnitsBasis.GetData(PlayerId) is not { BattlePrefab.Path: { Length: > 0 } path } row)
            return;
        // It stays when the scene changes.
        Explorer.Keep(path);
        LoadShowModel(PlayerId, path, row.TalkShowPoint is { } at ? new Vector3(at.X, at.Y, at.Z) : Vector3.Zero, null, true);
    }

    /// <param name="action">A state of its animator.</param>
    /// <param name="repeat">A model that has been shown before plays it too.</param>
    public void LoadShowModel(int id, string path, Vector3 pivot, string? action, bool repeat)
    {
        bool isKnown = modelMap.ContainsKey(id);
        Show(id, path, model =>
        {
            (model.LocalPosition, model.LocalAngles) = (pivot, Facing);
            Play(model, action);
        }, null);
        if (isKnown && repeat)
            Play(target, action);
    }

    /// <summary>Of those who have talked, only the player comes along into the next scene.</summary>
    public void OnLoadScene(object?[] args)
    {
        foreach (var (id, info) in modelMap.Where(static entry => entry.Key != PlayerId).ToArray())
        {
            info.Model.OrNone()?.Destroy();
            modelMap.Remove(id);
        }
    }

    protected override void OnCreated() => NylEventTrigger.AddListener(EventTriggerType.EnterWorldScene, OnLoadScene);

    protected override void OnDestroyed()
    {
        NylEventTrigger.RemoveEvent(EventTriggerType.EnterWorldScene, OnLoadScene);
        base.OnDestroyed();
    }

    static void Play(Transform? model, string? action)
    {
        if (!string.IsNullOrEmpty(action))
            model.OrNone()?.Object.GetComponentBelow<Animator>()?.Play(action, 0, 0);
    }
}
