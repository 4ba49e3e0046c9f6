using System.Numerics;
using Google.Protobuf.Collections;
using Oxnyl.Engine;
using ZqNetWork;
using NetVector = Q7GameMessage.Vector3;
using PbBuffInfo = Q7GameMessage.PbBuffInfo;

namespace Oxnyl.Client;

/// <summary>What entities do, done by their units. What concerns an entity without a unit is passed over.</summary>
public partial class NylNetEventCall
{
    /// <summary>In how many seconds a new fish grows to its size.</summary>
    const float GrowTime = 1.5f;

    /// <summary>In milliseconds: how long a reported walk is meant to last, and the pause between two warnings.</summary>
    const int WalkTime = 5500, WarningPause = 500;

    /// <summary>The warning that shows, and those that wait for it.</summary>
    readonly Queue<BossIncoming> IncomingQueue = new(5);

    static NylPoolMgr Pools => NylSingle.GetSingle<NylPoolMgr>()!;

    /// <param name="entity">None when a special death takes the fish away before its entity.</param>
    public void OnDestroyEntity(Entity? entity, long guid)
    {
        if (UnitOf(guid) is not { } unit)
            return;
        if (unit.IsPlayer)
        {
            NylFactoryMgr.RemoveComponentsSort(unit);
            unit.Object.Destroy();
            Views.CallLuaFunc(ViewIds.Battle, "OnAvatarExit", guid);
        }
        else if (!carried.Contains((unit, unit.Life)))
            unit.GetCustomComponent<NylLifeMgr>()?.DeleteModel();
        else
        {
            // The fish ends when its show does. Its entity is about to serve another one.
            unit.GetCustomComponent<NylNetAgent>()?.SetAvatar(null);
        }
    }

    static NylUnit? UnitOf(long guid) => NylFactoryMgr.GetUnitByGuid(guid).OrNone() is { CheckActive: true } unit ? unit : null;

    static NylShadowMgr? ReplayOf(NylUnit unit) => unit.IsPlayer ? unit.GetCustomComponent<NylMasterShadowMgr>() : unit.GetCustomComponent<NylNetShadowMgr>();

    /// <summary>Of a player without a replay: the player's own.</summary>
    static NylMoveMgr? MoverOf(NylUnit unit) => unit.IsPlayer ? unit.GetCustomComponent<NylMoveMgr>() : null;

    static Vector3 ToEngine(NetVector? vector) => vector == null ? default : ZqEngineTools.EntityToEngine(vector);

    static void OnCreateEntity(Avatar other)
    {
        if (UnitOf(other.ID) == null)
            NylFactoryMgr.CreateWorldPlayer(other.AvatarData.RoleType, 0, ToEngine(other.Position), ToEngine(other.Rotation), other);
    }

    static void OnCreateMonster(Avatar monster, Gate.CreateMonsterData data)
    {
        if (UnitOf(monster.ID) is { } known && Rebind(known, monster, data.MonsterUid))
            return;
        bool isOfRoom = data.TriggerId < 1;
        if (!isOfRoom)
        {
            if (Core.SceneMgr.currentScene is not NylBattleScene scene)
                return;
            if (scene.GeTriggerBaseByIndex(data.TriggerId, data.TriggerIndex) is NylCreateMonster { MonsterTrigger: { } record } spawn)
            {
                spawn.SetComplete();
                NylFactoryMgr.CreateMonster(data.MonsterUid, record, data.TriggerId, data.TriggerIndex, data.ControlEntity, monster);
                return;
            }
        }
        NylFactoryMgr.CreateMonster(data.MonsterUid, ToEngine(monster.Position), ToEngine(monster.Rotation), unit =>
        {
            NylFactoryMgr.OnMonsterInit(NetMgr.Controller, unit, monster);
            if (isOfRoom)
                Summon(unit);
        });
    }

    /// <summary>The entity has entered once more. False when its unit cannot go on: the id has been given to another monster.</summary>
    static bool Rebind(NylUnit unit, Avatar monster, int monsterUid)
    {
        var replay = unit.GetCustomComponent<NylNetShadowMgr>();
        if (replay != null && (replay.IsDying || unit.IsInterim || unit.UnitId != monsterUid))
        {
            replay.EndNow();
            return false;
        }
        unit.GetCustomComponent<NylNetAgent>()?.SetAvatar(monster);
        replay?.OnNetActiveAction(ToEngine(monster.Position), monster.Rotation.Y);
        return true;
    }

    static void Summon(NylUnit unit)
    {
        var at = unit.NetPosition;
        // Objects are made one in a frame: effects for a whole pond would keep a newcomer waiting twice as long for its fish.
        if (Core.SceneMgr.IsLoadOver)
            Pools.Load<NylEffectPool, Transform>(ZqResPath.SummonEffect, effect => ZqEngineTools.SetPosition(effect, at));
        unit.Transform.LocalScale = Vector3.Zero;
        unit.Transform.ScaleTo(1, GrowTime).Ease(Ease.Linear);
    }

    static void OnCastSkill(Avatar avatar, Avatar.NetSkillData cast)
    {
        if (avatar.IsPlayer)
        {
            if (cast.code > 0)
                NylEventTrigger.Diepatch(EventTriggerType.GuideRecharge, NylShoppingType.GoldShop);
        }
        else if (UnitOf(avatar.ID) is { } unit && Core.SceneMgr.currentScene is NylBattleScene { ShowsCasts: true } scene)
            scene.OnCastSkill(cast.skillId, unit, UnitOf(cast.targetId), ToEngine(cast.dir));
    }

    static void OnMove(Avatar avatar, NetVector direction, NetVector position, bool leaveWall)
    {
        if (avatar.IsPlayer || UnitOf(avatar.ID) is not { } unit)
            return;
        if (ReplayOf(unit) is { } replay)
        {
            replay.SetNetShadowPosition(ToEngine(position), avatar.Rotation.Y);
            replay.OnNetMoveAction(ToEngine(direction), WalkTime);
        }
        else if (MoverOf(unit) is { } mover)
        {
            mover.SyncPosition(ToEngine(position), avatar.Rotation.Y, 0, true, leaveWall);
            (mover.IsSync, mover.SyncDir) = (true, ToEngine(direction));
        }
    }

    static void OnStopMove(Avatar avatar, NetVector forward, NetVector position)
    {
        if (UnitOf(avatar.ID) is not { } unit)
            return;
        if (ReplayOf(unit) is { } replay)
            replay.OnNetStopAction(ToEngine(position), ToEngine(forward));
        else if (unit.GetCustomComponent<NylNetAgent>()?.IsAnswer(ToEngine(position)) != true)
            MoverOf(unit)?.OnStopMove(Geometry.GetDirFromVector(forward), ToEngine(position), null);
    }

    static void OnPosition(Avatar avatar, bool run)
    {
        if (UnitOf(avatar.ID) is not { } unit)
            return;
        if (ReplayOf(unit) is { } replay)
            replay.OnNetPositionAction(ToEngine(avatar.Position), avatar.Rotation.Y);
        else
            MoverOf(unit)?.SyncPosition(ToEngine(avatar.Position), avatar.Rotation.Y, 0, run, true);
    }

    static void OnNavAgent(Avatar avatar, NetVector? target, bool state)
    {
        var path = UnitOf(avatar.ID)?.GetCustomComponent<NylAStar>();
        if (!state)
            path?.StopSearchPath();
        else if (NetVector.IsKnown(target))
            path?.SearchPoint(ToEngine(target), 0.2f, null, null);
    }

    static void OnAddBuff(Avatar avatar, RepeatedField<PbBuffInfo> added)
    {
        var buffs = UnitOf(avatar.ID)?.GetCustomComponent<NylBuffMgr>();
        for (int i = 0; i < added.Count; i++)
            buffs?.SyncAcitveBuff(added[i].BuffGuid, added[i].BuffId, added[i].DurTime, added[i].MagicList, UnitOf(added[i].AddGuid));
    }

    static void OnRemoveBuff(Avatar avatar, RepeatedField<long> guids)
    {
        var buffs = UnitOf(avatar.ID)?.GetCustomComponent<NylBuffMgr>();
        for (int i = 0; i < guids.Count; i++)
            buffs?.SyncRemoveBuff(guids[i]);
    }

    /// <summary>The servers tell of each change in the number of causes, but only once that the last is gone.</summary>
    static void OnBanOperate(Avatar avatar, int type, bool add)
    {
        if (UnitOf(avatar.ID) is not { } unit)
            return;
        if (!add)
            unit.RemoveBanType((ZqEBanType)type);
        else if (!unit.GetBeBanType((ZqEBanType)type))
            unit.AddBanType((ZqEBanType)type);
    }

    void OnWillCreateMonster(int monsterId, int delay, NetVector? position)
    {
        IncomingQueue.Enqueue(new BossIncoming(monsterId, delay, ToEngine(position)));
        if (IncomingQueue.Count == 1)
            ShowWarning();
    }

    void ShowWarning()
    {
        if (!IncomingQueue.TryPeek(out var boss))
            return;
        NylFactoryMgr.OnBossIncoming(boss.BossId, boss.BossPos, boss.ShowTime);
        Core.TimerMgr.AfterMilliseconds(boss.ShowTime + WarningPause, () =>
        {
            IncomingQueue.Dequeue();
            ShowWarning();
        });
    }

    /// <param name="ShowTime">Milliseconds until the boss is there.</param>
    readonly record struct BossIncoming(int BossId, int ShowTime, Vector3 BossPos);
}
