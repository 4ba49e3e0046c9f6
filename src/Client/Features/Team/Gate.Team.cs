using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Notices to teams.</summary>
public partial class Gate
{
    /// <summary>Answers the notice that the captain has entered this room.</summary>
    public void AnswerCaptainEnterScene(int roomId) => BaseRPC<CB_AnswerCaptainEnterScene>(MsgId.CbTeamAnswerCaptainEnterScene, m => m.RoomId = roomId);

    void RegisterTeamMsg() => On<BC_CaptainEnterSceneNotice>(MsgId.BcTeamCaptainEnterSceneNotice, HandleTeamCaptainEnterSceneNotice);

    static void HandleTeamCaptainEnterSceneNotice(BC_CaptainEnterSceneNotice push) =>
        Raise(EntityEventType.OnTeamIntoEnter, push.CaptainNick, push.SceneName, push.RoomId);
}
