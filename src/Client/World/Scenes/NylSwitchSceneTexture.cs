using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Gives what its object shows, be it the ground, a model or an image, another look for each kind of room, when the player enters.</summary>
public sealed class NylSwitchSceneTexture : Component
{
    /// <summary>The kind of room when nothing says which it is.</summary>
    const int DefaultCopy = 4001028;

    /// <summary>Of two for one room the later counts.</summary>
    [Setting]
    public List<TextureData> TextureDataList { get; set; } = [];

    public Dictionary<int, Sprite?> TextureMap { get; } = [];

    protected override void OnCreated()
    {
        foreach (var (copyId, tex) in TextureDataList)
            TextureMap[copyId] = tex;
        NylEventTrigger.AddListener(EventTriggerType.EnterWorldScene, OnEnterWorld);
    }

    protected override void OnDestroyed() => NylEventTrigger.RemoveEvent(EventTriggerType.EnterWorldScene, OnEnterWorld);

    void OnEnterWorld(object?[] args)
    {
        int copy = Convert.ToInt32(NylDataMgr.Instance.GetLuaData(DataID.BattleCopy) ?? DefaultCopy);
        if (TextureMap.GetValueOrDefault(copy).OrNone() is { } picture)
            Object.Components.OfType<ITextured>().FirstOrDefault()?.SetMainTexture(picture);
    }

    public readonly record struct TextureData(int copyId, Sprite? tex);
}
