using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Where this client moves the entity.</summary>
public partial class Avatar
{
    /// <summary>Keeps the place and heading that the next report sends.</summary>
    public void UpdatePlayer(float x, float y, float z, float dir) => (ClientPos, ClientRot) = (new(x, y, z), new(0, dir, 0));

    /// <summary>Tells that the entity begins to run in a direction, or that it stops.</summary>
    public void OnMovePosition(MoveNetData data, MoveNetData posData, bool run, bool leaveWall)
    {
        var request = Gate.BuildMsg<CharacterRunReq>();
        (request.Direction ??= new Vector3()).Set(data.X, data.Y, data.Z);
        (request.Postion ??= new Vector3()).Set(posData.X, posData.Y, posData.Z);
        request.Run = run;
        request.IsLeaveWall = leaveWall;
        CellCall(MsgId.CcCharacterRun, request);
    }
}
