using Front.Gate;
using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The cell server: the scenes and who is in them.</summary>
public sealed class CellService : GameService
{
    public CellService(GameWorld world)
        : base(world)
    {
        On<CellTestRTTReq>(MsgId.CcTestRtt, SendTimeBack, needsRole: false);
        On<ClientLoadCompleteReq>(MsgId.CcClientLoadComplete, (call, _) => World.Rooms.Enter(call.Player));
        On<CC_UpdatePostionSync>(MsgId.CcUpdateVolatileData, Move);
    }

    /// <summary>The one answer that does not come as a push.</summary>
    static void SendTimeBack(Call call, CellTestRTTReq request) => call.Player.Send((int)UpID.ReqServerRpc, new ServerRPCRep
    {
        ServerType = ServiceType.ServiceCell,
        RpcId = (int)call.Id,
        RpcBody = new CellTestRTTRep { Timestamp = request.Timestamp }.ToByteString(),
    });

    static void Move(Call call, CC_UpdatePostionSync report)
    {
        if (call.Player is not { Role: { } role, Room: { } room } || call.EntityId != role.Guid)
            return;
        // The others' clients would move his body to where nothing can be drawn.
        if (!Vector3.IsKnown(report.Postion) || !float.IsFinite(report.Dir))
            return;
        role.Position.Set(report.Postion);
        role.Direction = report.Dir;
        // A place alone would end his run for the others.
        if (role.Run is { } run)
        {
            run.Postion = report.Postion;
            room.PushTo(role.Guid, MsgId.CcCharacterRun, run, except: call.Player);
        }
        else
            room.PushTo(role.Guid, MsgId.CcPshOnUpdatePosDir, report, except: call.Player);
    }
}
