using Oxnyl.Client;
using Oxnyl.Protocol;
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
        AvatarType = kind;
        RegisterMsg();
    }

    public long Guid { get => ID; set => ID = value; }

    public bool IsPlayerAvatar => AvatarType != ZqAvatarType.Monster;

    public string Nickname { get; set; } = "";

    public int HeroId { get; set; }

    public int Level { get; set; }

    public long Exp { get; set; }

    public long DragonCrystal { get; set; }

    public long BindDragonCrystal { get; set; }

    public long Gold { get; set; }

    public long GambleGold { get; set; }

    public long GambleGem { get; set; }

    public long GambleEnvelope { get; set; }

    public long TakeGold { get; set; }

    public long ArenaCash { get; set; }

    public long TotalArenaCash { get; set; }

    public long GoldenCash { get; set; }

    /// <summary>The address of the head picture.</summary>
    public string Photo { get; set; } = "";

    public int GunId { get; set; }

    public int FishingSeat { get; set; }

    public bool IsDouble { get; set; }

    /// <summary>Whether the player may change name and picture.</summary>
    public bool ChangeInfo { get; set; }

    public long Guild { get; set; }

    public long GuildContribution { get; set; }

    public long GuildPresident { get; set; }

    public long UidIntro { get; set; }

    public long UserId { get; set; }

    public int VipLv { get; set; }

    public int VipExp { get; set; }

    public int CampId { get; set; }

    public int TitleId { get; set; }

    public int TeamMatchTargetId { get; set; }

    public int QuickUseItem { get; set; }

    public int FightValue { get; private set; }

    public int Equipvalue { get; private set; }

    public int Skillvalue { get; private set; }

    public int GuardianValue { get; private set; }

    public int LevelValue { get; private set; }

    public int IgnoreDamage { get; set; }

    public int ShieldHp { get; set; }

    public Map<int, int> ShieldHpMap { get; } = new();

    public CharacterProperty AttrInfo { get; } = new();

    public CharacterProperty AttrBaseInfo { get; } = new();

    public List<EquipSkillInfo> EquipSkills { get; } = [];

    /// <summary>Bans by kind of debuff; only those in force.</summary>
    public Map<int, int> BanDebuff { get; } = new();

    /// <summary>Bans by kind of operation; only those in force.</summary>
    public Map<int, int> BanOperate { get; } = new();

    public override void Reset()
    {
        base.Reset();
        AvatarType = ZqAvatarType.Monster;
        AvatarData.Reset();
        Nickname = "";
        HeroId = Level = GunId = CampId = TitleId = TeamMatchTargetId = QuickUseItem = IgnoreDamage = ShieldHp = 0;
        FightValue = Equipvalue = Skillvalue = GuardianValue = LevelValue = 0;
        Exp = DragonCrystal = BindDragonCrystal = Gold = GambleGold = GambleGem = GambleEnvelope = TakeGold = 0;
        ArenaCash = TotalArenaCash = GoldenCash = Guild = GuildContribution = GuildPresident = 0;
        IsDouble = ChangeInfo = false;
        ShieldHpMap.Clear();
        AttrInfo.Reset();
        AttrBaseInfo.Reset();
        EquipSkills.Clear();
        BanDebuff.Clear();
        BanOperate.Clear();
        ClearBuffs();
        Resetting?.Invoke();
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        int kind = (int)AvatarType;
        Reset();
        AvatarPool.Instance.RecyleData(kind, this);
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

    void RegisterMsg()
    {
        On<BC_ClientChangeSceneResp>(MsgId.CbChangeScene, HandleChangeScene);
        On<CC_UpdatePostionSync>(MsgId.CcPshOnUpdatePosDir, HandleUpdatePosDir);
        if (IsPlayerAvatar)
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
        if (reply.Ret > 0)
            EntityDeal.Instance.Implementation(EntityEventType.HandleChangeScene, null);
    }

    void HandleUpdatePosDir(CC_UpdatePostionSync push)
    {
        if (push.Postion != null)
            Gate.Instance.OnUpdatePosDir(ID, push.Postion, push.Dir);
    }

    /// <summary>A place or a turn, as the client has it.</summary>
    public record struct MoveNetData(float X, float Y, float Z);
}
