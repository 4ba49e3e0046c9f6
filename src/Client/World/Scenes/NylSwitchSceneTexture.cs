using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Gives a picture in a level another look for each kind of room, when the player enters.</summary>
public sealed class NylSwitchSceneTexture : Component
{
    /// <summary>The kind of room when nothing says which it is.</summary>
    const int DefaultCopy = 4001028;

    /// <summary>The ids of the rooms, and for each the picture at the same place in <see cref="Textures"/>.</summary>
    [Setting]
    public int[] CopyIds { get; set; } = [];

    [Setting]
    public Sprite[] Textures { get; set; } = [];

    protected override void OnCreated() => NylEventTrigger.AddListener(EventTriggerType.EnterWorldScene, OnEnterWorld);

    protected override void OnDestroyed() => NylEventTrigger.RemoveEvent(EventTriggerType.EnterWorldScene, OnEnterWorld);

    void OnEnterWorld(object?[] args)
    {
        int copy = Convert.ToInt32(NylDataMgr.Instance.GetLuaData(DataID.BattleCopy) ?? DefaultCopy);
        int at = Array.LastIndexOf(CopyIds, copy);
        if (at >= 0 && at < Textures.Length && Object.GetComponent<Image>() is { } image)
            image.Sprite = Textures[at];
    }
}
