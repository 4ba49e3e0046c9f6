namespace Oxnyl.Client;

/// <summary>Parts of the game that open as a player gets on.</summary>
[Table(0)]
public sealed class Config_Function : ConfigRow<Config_Function>
{
    public int ID;
    public ZqOpenFunctionType OpenType;
    public int NeedLevel;
    public string FunctionDes;
    [PathOf(PathKind.Picture)] public string IconPath;

    /// <summary>The node that leads to it, below the lobby view.</summary>
    public string EnterPath;
    public ClassUiLocation UiLocation;

    public sealed class ClassUiLocation
    {
        public float X, Y, Z;
    }
}

public enum ZqOpenFunctionType
{
    NeedCondition, NeedGuide, None, OpenActivity,
}
