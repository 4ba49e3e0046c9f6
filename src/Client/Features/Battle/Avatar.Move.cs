using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Where this client moves the entity, and where the servers do.</summary>
public partial class Avatar
{
    /// <summary>Keeps the place and heading that the next report sends.</summary>
    public void UpdatePlayer(float x, float y, float z, float dir) => (ClientPos, ClientRot) = (new(x, y, z), new(0, dir, 0));

    /// <summary>Tells that the entity begins to run in a direction, or that it stops.</summary>
    public void OnMovePosition(MoveNetData data, MoveNetData posData, bool run, bool leaveWall) => CellCall<CharacterRunReq>(MsgId.CcCharacterRun, m =>
        (m.Direction, m.Postion, m.Run, m.IsLeaveWall) = (new(data.X, data.Y, data.Z), new(posData.X, posData.Y, posData.Z), run, leaveWall));

    public void OnMovePosition(Vector3 dir, bool run) => CellCall<CharacterRunReq>(MsgId.CcCharacterRun, m => (m.Direction, m.Run) = (dir, run));

    public void OnMovePosition(float x, float y, float z, bool run) => OnMovePosition(new Vector3(x, y, z), run);

    [ForOthers]
    public void StartClientControlMove(long guid) => CellCall<CC_StartClientControlMove>(MsgId.CcStartClientControlMove, m => m.Guid = guid);

    [ForOthers]
    public void StopClientControlMove(long guid) => CellCall<CC_StopClientControlMove>(MsgId.CcStopClientControlMove, m => m.Guid = guid);

    /// <summary>Sends the entity's unit on a path to a point, or ends that.</summary>
    public void OnNavAgent(Vector3? dir, bool state) => EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarNavAgent, this, dir, state);

    void RegisterMoveMsg()
    {
        On<CharacterRunResp>(MsgId.CcCharacterRun, HandleMovePosition);
        On<PlayerRandomMoveResp>(MsgId.CcPlayerRandomMove, HandlePlayerRandomMove);
        On<Character_NavAgentResp>(MsgId.CcNavAgent, HandleNavAgent);
    }

    void HandleMovePosition(CharacterRunResp reply)
    {
        Dbg.Succeeded(reply.Ret);
        AttrInfo.MoveMode = reply.MoveMode;
        if (!Vector3.IsKnown(reply.Direction) || !Vector3.IsKnown(reply.Postion))
        {
            Dbg.LogError($"The move of {ID} lacks its direction or its place");
            return;
        }
        Position.Set(reply.Postion);
        Rotation.Y = Geometry.GetDirFromVector(reply.Direction);
        if (reply.Run)
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarMove, this, reply.Direction, reply.Postion, reply.IsLeaveWall);
        else
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarStopMove, this, reply.Direction, reply.Postion);
    }

    /// <summary>The moves themselves follow.</summary>
    static void HandlePlayerRandomMove(PlayerRandomMoveResp reply) { }

    void HandleNavAgent(Character_NavAgentResp reply)
    {
        Dbg.Succeeded(reply.Ret);
        OnNavAgent(reply.DestPos, reply.State);
    }
}
