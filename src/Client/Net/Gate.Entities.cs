/*
 * Keeps the map of living entities in step with the servers' pushes, and sends the servers reports
 * and requests about them. RegisterRoomMsg ties the pushes to their handlers: arrivals go through
 * FindOrAdd, which looks up or makes the avatar, and departures through Leave and Remove. Handlers
 * report through EntityEventDispatcher or, for scripts alone, through EntityDeal. Much hangs on
 * entityID, which decides which avatar is the player's own and which one ClearEntities spares. The
 * handlers that change it therefore clear the others first, then set it, and only then look up the
 * player's avatar.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The entities that are alive for this client, and the pushes that make, fill and end them.</summary>
public partial class Gate
{
    /// <summary>Ids from here on belong to players, those below to monsters.</summary>
    const long FirstPlayerId = 10_000_000_000;

    /// <summary>
    /// The map carries its own cursor (Begin, Next, Key, Value), so a second walk must not start
    /// inside a loop over it.
    /// </summary>
    readonly Map<long, Entity> mEntities = new();
    long entityID;
    List<long> m_HighEffectGuids = [];

    public static int HighEffectMax { get; set; } = 5;

    /// <summary>All but the account, by entity id.</summary>
    public Map<long, Entity> Entities => mEntities;

    /// <summary>The account right after the login, then the player's role.</summary>
    public long PlayerEntityID => entityID;

    /// <summary>
    /// Null between the authentication and the role's data: entityID then names the account, which
    /// is kept in mAccount and not in the map.
    /// </summary>
    public Entity? Player => FindEntity(PlayerEntityID);

    public Avatar? PlayerAvatar => Player as Avatar;

    /// <summary>The same for scripts, which may also set it.</summary>
    [ForOthers]
    public long mEntityID { get => entityID; set => entityID = value; }

    /// <summary>
    /// Changes the number alone: an avatar already in the map keeps the kind that FindOrAdd gave
    /// it.
    /// </summary>
    public void SetPlayerEntityId(long id) => entityID = id;

    public Entity? FindEntity(long id) => mEntities.TryGetValue(id, out var entity) ? entity : null;

    /// <summary>Ends every entity; the player's own stays unless all are to go.</summary>
    public void ClearEntities(bool all)
    {
        // Collected first and removed after the walk, because Remove takes entries out of the map
        // that the cursor is moving through.
        using var ending = TempList<Entity>.Alloc();
        for (mEntities.Begin(); mEntities.Next();)
        {
            if (all || mEntities.Key != PlayerEntityID)
                ending.Add(mEntities.Value);
        }
        foreach (var entity in ending)
            Remove(entity);
    }

    [ForOthers]
    public void ClearSpace(bool all) => ClearEntities(all);

    /// <summary>Forgets the last login.</summary>
    public void Reset()
    {
        // Goes first, so that LeaveWorld and OnDestroy run while the old ids and the account are
        // still set. SetArgs calls Reset before it stores the new login, since the user id would
        // be wiped here.
        ClearEntities(true);
        mAccount = null;
        entityID = mUserID = 0;
        mAccountId = "";
        Resetting?.Invoke();
    }

    /// <summary>The other players, five at most, that get the costly effects. Who is chosen stays so while he is here.</summary>
    [ForOthers]
    public List<long> GetHighEffectGuids()
    {
        // FindAll builds a new list, so one handed out earlier is not changed by this call. Those
        // who left drop out and the others keep their places: with a limit of 5 and 3 still here,
        // the walk below adds up to 2 more in the map's order.
        m_HighEffectGuids = m_HighEffectGuids.FindAll(id => IsOtherPlayer(id) && mEntities.ContainsKey(id));
        for (mEntities.Begin(); m_HighEffectGuids.Count < HighEffectMax && mEntities.Next();)
        {
            if (IsOtherPlayer(mEntities.Key) && !m_HighEffectGuids.Contains(mEntities.Key))
                m_HighEffectGuids.Add(mEntities.Key);
        }
        return m_HighEffectGuids;
    }

    /// <summary>Tells the cell server that the scene has been loaded. It takes 1 for the space, whatever the scene.</summary>
    public void ClientLoadComplete(int spaceId, long entityId) =>
        CellRPC<ClientLoadCompleteReq>(MsgId.CcClientLoadComplete, m => (m.EntityId, m.SpaceId) = (entityId, 1));

    /// <summary>Tells the cell server that a trigger has been switched off. It takes 1 for the space here too.</summary>
    public void TriggerOff(int spaceId, int triggerId, long entityId) =>
        CellRPC<CellTriggerOffReq>(MsgId.CcTriggerOff, m => (m.EntityId, m.SpaceId, m.TriggerId) = (entityId, 1, triggerId));

    /// <summary>
    /// Only asks: the entity is made when the server pushes it to OnMonsterEnterRoom. Unlike in
    /// ClientLoadComplete, the caller's spaceId is what is sent.
    /// </summary>
    [ForOthers]
    public void CreateMonster(int spaceId, int monsterUid, int triggerId, int aiUid, Vector3 pos, Vector3 rot, int index) =>
        CellRPC<CreateMonsterReq>(MsgId.CcCreateMonster, m =>
        {
            (m.SpaceId, m.MonsterUid, m.TriggerId, m.TriggerIndex, m.AiUid) = (spaceId, monsterUid, triggerId, index, aiUid);
            (m.Pos, m.Rot) = (pos, rot);
        });

    [ForOthers]
    public void ChangeMonsterAI(long entityId, int spaceId, int monsterUid, int triggerId, int aiUid) =>
        CellRPC<ChangeMonsterAIReq>(MsgId.CcChangeMonsterAi, m =>
            (m.EntityId, m.SpaceId, m.MonsterUid, m.TriggerId, m.AiUid) = (entityId, spaceId, monsterUid, triggerId, aiUid));

    public void UpdatePlayerToServer() => UpdateMonsterToServer(PlayerEntityID);

    /// <summary>Reports where this client has moved the entity.</summary>
    public void UpdateMonsterToServer(long entityId)
    {
        if (FindEntity(entityId) is not { } entity)
            return;
        // The report is the shared outgoing instance, so it is filled and sent at once. Of the
        // rotation only Y goes out.
        var report = BuildMsg<CC_UpdatePostionSync>();
        report.EntityId = entity.ID;
        report.Postion = new(entity.ClientPos.X, entity.ClientPos.Y, entity.ClientPos.Z);
        report.Dir = entity.ClientRot.Y;
        entity.CellCall(MsgId.CcUpdateVolatileData, report);
    }

    /// <summary>The server has moved the entity.</summary>
    public void OnUpdatePosDir(long id, Vector3 position, float dir)
    {
        if (FindEntity(id) is not Avatar avatar)
            return;
        avatar.Position.Set(position);
        avatar.Rotation.Y = dir;
        // The listener must be an Action of Avatar and bool. The type arguments come from the
        // declared types, so a variable declared as Entity here would no longer match it.
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.AvatarPosition, avatar, false);
    }

    /// <summary>
    /// Called once, through RegisterMsg in the constructor. ServerRPC also asks the dispatcher
    /// whether an id has a handler and tells Requests, so adding or dropping a line here affects
    /// more than the routing.
    /// </summary>
    void RegisterRoomMsg()
    {
        // The echo may also come as the reply to the call itself; OnServerRpcRep passes that to
        // the same handler.
        On<CellTestRTTRep>(MsgId.CcTestRtt, HandleTestRtt);
        On<PlayerEnter>(MsgId.CcPshOnPlayerEnterWorld, HandlePlayerEnterWorld);
        On<CountCharacterEnterSync>(MsgId.CcCountCharacterEnterSync, HandleCountCharacterEnterSync);
        On<CharacterLeave>(MsgId.CcPshOnPlayerLeaveWorld, HandleEntityLeaveWorld);
        On<OnTriggerOffPsh>(MsgId.CcTriggerOff, HandleTriggerOff);
        On<OnEnableTriggersPsh>(MsgId.CcPshOnEnableTriggers, HandleEnableTrigger);
        On<NpcEnter>(MsgId.CcPshOnNpcEnterWorld, HandleMonsterEnterRoom);
        On<OnChangeMonsterAIPsh>(MsgId.CcPshOnChangeMonsterAi, HandleChangeMonsterAI);
        On<PlayerEnterRoomResult>(MsgId.CcPlayerEnterRoomResult, HandlePlayerEnterRoomResult);
        On<PlayerLoadCompletedSync>(MsgId.CcPlayerLoadCompletedSync, HandlePlayerLoadCompletedSync);
        On<BC_ClientEnterRoomResultPsh>(MsgId.CbPshEnterRoomResult, HandleEnterRoomResult);
        On<NoneResp>(MsgId.CcCreateMonster, HandleCreateMonsterResp);
        On<BC_BaseRoleFullInfo>(MsgId.CbBaseRoleFullDataSync, HandleBaseRoleFullInfo);
        On<CC_BeRoomControler>(MsgId.CcBeRoomControler, HandleBeRoomControler);
        On<MonsterDeadSync>(MsgId.CcMonsterDeadSync, HandleMonsterDead);
        On<NoneResp>(MsgId.CcbCommonError, HandleCommonError);
        On<BC_RoomEndTimeSync>(MsgId.CbRoomEndTime, HandleRoomEndTimeSync);
    }

    /// <summary>
    /// The bound itself counts as a player: 10,000,000,000 passes unless it is the player's own id,
    /// 9,999,999,999 does not.
    /// </summary>
    bool IsOtherPlayer(long id) => id >= FirstPlayerId && id != PlayerEntityID;

    void Remove(Entity entity)
    {
        // Out of the map first, so that nothing called by LeaveWorld or OnDestroy can still find
        // it by id. FindOrAdd stores under the guid, so ID and Guid must be equal.
        mEntities.Remove(entity.ID);
        if (entity.InWorld)
            entity.LeaveWorld();
        entity.OnDestroy();
    }

    /// <summary>The avatar of this id: the one that is here, or one from the pool.</summary>
    Avatar FindOrAdd(long guid, ZqAvatarType kind, out bool isNew)
    {
        // The kind counts only for a new avatar; one that is here is returned as it is. A new one
        // is in the map before it has data or has entered the world, and both are left to the
        // callers.
        isNew = !mEntities.TryGetValue(guid, out var entity);
        if (!isNew)
            return (Avatar)entity!;
        var avatar = AvatarPool.Instance.NewData((int)kind);
        avatar.SetKind(kind);
        avatar.Guid = guid;
        avatar.ClassName = "Avatar";
        mEntities[guid] = avatar;
        return avatar;
    }

    Avatar FindOrAddPlayer(long guid) => FindOrAdd(guid, guid == PlayerEntityID ? ZqAvatarType.Self : ZqAvatarType.Player, out _);

    void OnPlayerEnterWorld(PbPlayerInfo? info)
    {
        if (info == null)
            return;
        var avatar = FindOrAddPlayer(info.Guid);
        // A player already in the world is not filled again, but the event below is raised either
        // way.
        if (!avatar.InWorld)
        {
            avatar.Fill(info);
            avatar.EnterWorld();
        }
        EntityEventDispatcher.Instance.Dispatch(avatar.IsPlayer ? EntityEventType.AvatarData : EntityEventType.CreateEntity, avatar);
    }

    void OnMonsterEnterRoom(PbNpcInfo? info)
    {
        // With the player's own id, FindOrAdd would return his avatar and the monster's data would
        // be written over it.
        if (info == null || info.Guid == PlayerEntityID)
            return;
        var monster = FindOrAdd(info.Guid, ZqAvatarType.Monster, out bool isNew);
        // The reverse of the order for players: a monster enters the world before it is filled. A
        // repeated push fills it again without a second EnterWorld.
        if (isNew)
        {
            monster.IsOnGround = monster.Inited = true;
            monster.EnterWorld();
        }
        monster.Fill(info);
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.CreateMonster, monster,
            new CreateMonsterData(info.TriggerId, info.MonsterUid, info.ControlEntity, info.TriggerIndex));
    }

    void HandleCountCharacterEnterSync(CountCharacterEnterSync push)
    {
        for (int i = 0; i < push.PlayerInfos.Count; i++)
            OnPlayerEnterWorld(push.PlayerInfos[i]);
        for (int i = 0; i < push.NpcInfos.Count; i++)
            OnMonsterEnterRoom(push.NpcInfos[i]);
    }

    void HandlePlayerEnterWorld(PlayerEnter push) => OnPlayerEnterWorld(push.PlayerInfo);

    void HandleMonsterEnterRoom(NpcEnter push) => OnMonsterEnterRoom(push.NpcInfo);

    void HandlePlayerEnterRoomResult(PlayerEnterRoomResult push)
    {
        // Done while entityID still holds the former id, so that avatar survives. It is done even
        // if the push lacks its infos and nothing else follows.
        ClearEntities(false);
        if (push.SelfPlayerInfo != null && push.SelfRoleInfo != null)
            OnPlayerEnterRoomResult(push.SelfRoleInfo, push.SelfPlayerInfo);
    }

    void OnPlayerEnterRoomResult(PbCellRoleFullInfo role, PbPlayerInfo player)
    {
        entityID = player.Guid;
        // The role's data goes in first, because OnPlayerEnterWorld already brings the avatar into
        // the world.
        FindOrAddPlayer(role.Guid).Fill(role);
        OnPlayerEnterWorld(player);
    }

    void HandlePlayerLoadCompletedSync(PlayerLoadCompletedSync push)
    {
        ClearEntities(false);
        Raise(EntityEventType.LoadCompletedSync);
    }

    void HandleBaseRoleFullInfo(BC_BaseRoleFullInfo push)
    {
        if (push.BaseRoleInfo is not { } info)
            return;
        // Right after the login entityID is the account's, which is not in the map, so nothing is
        // spared. On a later sync the player's own avatar stays and is filled again.
        ClearEntities(false);
        entityID = info.Guid;
        FindOrAddPlayer(info.Guid).Fill(info);
    }

    void HandleEntityLeaveWorld(CharacterLeave push)
    {
        if (FindEntity(push.Guid) is { } entity)
            Leave(entity);
    }

    /// <summary>The player himself goes on to another room.</summary>
    void Leave(Entity entity)
    {
        if (!entity.IsPlayer)
        {
            Remove(entity);
            return;
        }
        // His avatar leaves the world but stays in the map, so the next entry finds the same one;
        // everything else in the room ends.
        if (entity.InWorld)
            entity.LeaveWorld();
        ClearEntities(false);
    }

    void HandleMonsterDead(MonsterDeadSync push)
    {
        if (FindEntity(push.Guid) is not { } entity)
            return;
        // The last place is set and MonsterDied raised before Leave, while the entity can still be
        // found by its id.
        entity.Position.Set(push.Postion);
        entity.Rotation.Set(0, push.Dir, 0);
        MonsterDied?.Invoke(push.Guid);
        Leave(entity);
    }

    void HandleChangeMonsterAI(OnChangeMonsterAIPsh push)
    {
        // For scripts alone, with the entity itself in place of the usual null and no arguments.
        if (FindEntity(push.EntityId) is { } entity)
            EntityDeal.Instance.Implementation(EntityEventType.ChangeMonsterAi, entity);
    }

    static void HandleEnterRoomResult(BC_ClientEnterRoomResultPsh push) =>
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.EnterRoomResultPsh, push.SceneId, push.RoomOwner, push.TimeStamp, push.CopyId);

    static void HandleEnableTrigger(OnEnableTriggersPsh push) =>
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.EnableTriggers, push.Enable, push.Controller);

    static void HandleTriggerOff(OnTriggerOffPsh push) => EntityEventDispatcher.Instance.Dispatch(EntityEventType.TriggerOff, push.TriggerId, push.EntityId);

    static void HandleBeRoomControler(CC_BeRoomControler push) => EntityEventDispatcher.Instance.Dispatch(EntityEventType.SwitchRoomControler, push.Guid);

    /// <summary>
    /// Raise reaches scripts only; a listener on EntityEventDispatcher does not hear this one.
    /// </summary>
    static void HandleRoomEndTimeSync(BC_RoomEndTimeSync push) => Raise(EntityEventType.CopyRemainTimeSync, push.RemainTime);

    static void HandleCreateMonsterResp(NoneResp reply) => Dbg.LogError($"CcCreateMonster:\t{reply.Ret}");

    static void HandleCommonError(NoneResp push) => Dbg.Succeeded(push.Ret);

    /// <summary>Which trigger made a monster, and who moves it.</summary>
    public readonly record struct CreateMonsterData(int TriggerId, int MonsterUid, long ControlEntity, int TriggerIndex);
}
