namespace Oxnyl.Client;

/// <summary>The views. Their ids end in 031.</summary>
[Table(144)]
public sealed class Config_UI : ConfigRow<Config_UI>
{
    public int ID;
    [PathOf(PathKind.Template)] public string Path;
    public ZqUILayer UILayer;

    /// <summary>The script view manager drives the view.</summary>
    public bool bLuaView;

    /// <summary>A mask lies between the view and what is below it.</summary>
    public bool bMask;
    public ZqUIReleaseType ReleaseType;
    public int[] PreloadIds;
}

public enum ZqUILayer
{
    Follow, GuideTouch, Bottom, Dynamic, Window, View, NextView, PopView, Tips, Waiting, Guide, Popup,
}

public enum ZqUIReleaseType
{
    SwitchSceneRelease, NoRelease, HideRelease,
}
