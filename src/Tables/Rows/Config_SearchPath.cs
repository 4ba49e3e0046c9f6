namespace Oxnyl.Client;

/// <summary>Points on the way through a scene.</summary>
[Table(342)]
public sealed class Config_SearchPath : ConfigRow<Config_SearchPath>
{
    public int ID, SceneId;
    public ClassSearchPos SearchPos;

    public sealed class ClassSearchPos
    {
        public float x, y, z;
    }
}
