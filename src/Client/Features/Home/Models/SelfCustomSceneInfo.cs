using Q7GameMessage;

namespace ZqNetWork;

/// <summary>One of the player's own scenes.</summary>
public sealed class SelfCustomSceneInfo
{
    public int SceneId, SceneMode, Score, Space, FinalUnitId, FinalUnitQlty;
    public string Desc = "";

    public void ConvertFromPb(PbCustomSceneInfo record)
    {
        (SceneId, Desc, SceneMode, Score, Space) = (record.SceneId, record.Desc, record.SceneMode, record.Score, record.Space);
        (FinalUnitId, FinalUnitQlty) = (record.FinalUnitId, record.FinalUnitQlty);
    }
}
