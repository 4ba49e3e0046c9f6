/*
 * Copies one published scene from its record into plain fields, which fill the page list in
 * CustomSceneData.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A scene that somebody has published.</summary>
public sealed class CustomSceneViewUnit
{
    public int SceneId, SceneMode, Score, Space, FinalUnitId, FinalUnitQlty, PublishEndSecs, PlayerEnterCount;
    public long OwnerGuid;
    public string OwnerNick = "", Desc = "";
    public bool IsOfficialScene;

    public void ConvertFromPb(PbCustomSceneViewInfo? record)
    {
        // A null record changes nothing, so on a new object the texts stay empty strings rather
        // than null.
        if (record == null)
            return;
        (SceneId, OwnerGuid, OwnerNick, Desc, SceneMode) = (record.SceneId, record.SceneOwner, record.OwnerNick, record.Desc, record.SceneMode);
        (Score, Space, FinalUnitId, FinalUnitQlty) = (record.Score, record.Space, record.FinalUnitId, record.FinalUnitQlty);
        (PublishEndSecs, PlayerEnterCount, IsOfficialScene) = (record.PublishEndSecs, record.EnterCount, record.IsSysScene);
    }
}
