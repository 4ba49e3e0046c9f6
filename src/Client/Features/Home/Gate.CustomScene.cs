namespace ZqNetWork;

/// <summary>Scenes that players build, publish and bid for.</summary>
public partial class Gate
{
    void RegisterCustomSceneMsg() { }
}
