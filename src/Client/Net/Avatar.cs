using Q7GameMessage;

namespace ZqNetWork;

public enum ZqAvatarType
{
    Self,
    Player,
    Monster,
}

/// <summary>
/// A role in a scene: the player's own, another player's, or a monster. Each feature keeps its requests, handlers and models in a part of its own,
/// opened by its registration method.
/// </summary>
public sealed partial class Avatar : Entity
{
    public ZqAvatarType AvatarType;
    public Role AvatarData = new();

    /// <summary>What the features empty when the avatar goes back to its pool; each adds its own when it registers.</summary>
    event Action? Resetting;

    public Avatar()
        : this(ZqAvatarType.Monster) { }

    public Avatar(ZqAvatarType kind)
    {
        SetKind(kind);
        RegisterMsg();
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        int kind = (int)AvatarType;
        Reset();
        AvatarPool.Instance.RecyleData(kind, this);
    }

    /// <summary>Takes a role record in place of the one it has.</summary>
    public override void DispEntityData(byte[] data)
    {
        AvatarData = data.Unpack<Role>().Clone();
        ModelId = AvatarData.RoleType;
    }

    /// <summary>Asks for another scene. Without a place the player appears where the scene puts him.</summary>
    public void ClientChangeScene(int sceneId, int roomId, long roomOwner, int copyId, ZqChangeSceneExtenType extenType, long fllowGuid,
        Vector3? assionPos = null)
    {
        var request = Gate.BuildMsg<CB_ClientChangeSceneReq>();
        request.SceneId = sceneId;
        request.RoomId = roomId;
        request.RoomOwner = roomOwner;
        request.CopyId = copyId;
        request.ExtenType = extenType;
        request.FllowGuid = fllowGuid;
        request.AssionPos = assionPos ?? new Vector3();
        BaseCall(MsgId.CbChangeScene, request);
    }

    internal void SetKind(ZqAvatarType kind)
    {
        AvatarType = kind;
        m_IsPlayer = kind != ZqAvatarType.Monster;
    }

    void RegisterMsg()
    {
        On<BC_ClientChangeSceneResp>(MsgId.CbChangeScene, HandleChangeScene);
        On<CC_UpdatePostionSync>(MsgId.CcPshOnUpdatePosDir, HandleUpdatePosDir);
        if (m_IsPlayer)
        {
            RegisterTeamMsg();
            RegisterBagMsg();
            RegisterInteractMsg();
            RegisterTaskMsg();
            RegisterSkillMsg();
            RegisterFriendMsg();
            RegisterArenaMsg();
            RegisterDressMsg();
            RegisterGuardianMsg();
            RegisterWelfareMsg();
            RegisterNormalMsg();
            RegisterMailMsg();
            RegisterAchievementMsg();
            RegisterWarehouseMsg();
            RegisterGuildMsg();
            RegisterGambleMsg();
            RegisterExtendMsg();
        }
        RegisterBuffMsg();
        RegisterBattleMsg();
    }

    void HandleChangeScene(BC_ClientChangeSceneResp reply)
    {
        // Success is reported too: the game's handler of error codes takes the waiting mask away.
        Dbg.LogErrorCode(reply.Ret);
        if (!Dbg.Succeeded(reply.Ret, isShown: false))
            EntityDeal.Instance.Implementation(EntityEventType.HandleChangeScene, null);
    }

    void HandleUpdatePosDir(CC_UpdatePostionSync push)
    {
        if (Vector3.IsKnown(push.Postion) && float.IsFinite(push.Dir))
            Gate.Instance.OnUpdatePosDir(ID, push.Postion, push.Dir);
    }

    /// <summary>A place or a turn, as the client has it.</summary>
    public record struct MoveNetData(float X, float Y, float Z);
}
