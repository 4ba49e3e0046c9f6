using System.Numerics;
using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>Fish and other monsters. Most are made on the object of one that has ended, whose model is there already.</summary>
public static partial class NylFactoryMgr
{
    static NylMonsterPool MonsterPool => NylSingle.GetSingle<NylPoolMgr>()!.LoadPoolMgr<NylMonsterPool>();

    /// <param name="created">Called while the unit is put together, before it has its model; never for a monster without a row or a model's path.</param>
    public static void CreateMonster(int monsterId, Vector3 position, Vector3 rotation, Action<NylUnit>? created) =>
        Assemble(monsterId, position, rotation, null, unit =>
        {
            unit.TriggerId = unit.index = 0;
            created?.Invoke(unit);
        });

    /// <summary>A monster of a scene's trigger, in a game without servers.</summary>
    public static void CreateMonster(int monsterId, ZqCreateMonsterTrigger record, int triggerId, int index, Action<NylUnit>? created) =>
        Assemble(monsterId, record.Point, record.Rotate, record.PlayingAction, unit =>
        {
            (unit.TriggerId, unit.index) = (triggerId, index);
            created?.Invoke(unit);
        });

    /// <summary>The same on the servers' word.</summary>
    public static void CreateMonster(int monsterId, ZqCreateMonsterTrigger record, int triggerId, int index, long control, Entity entity) =>
        CreateMonster(monsterId, record, triggerId, index, unit => OnMonsterInit(control, unit, entity));

    /// <summary>Binds a monster to its entity.</summary>
    /// <param name="control">The player whose client has to tell the servers that it is ready.</param>
    public static void OnMonsterInit(long control, NylUnit unit, Entity entity)
    {
        if (unit.GetCustomComponent<NylNetAgent>() is not { } agent)
            return;
        (agent.ControlId, agent.IsControlMonster) = (control, control == Gate.Instance.PlayerEntityID);
        agent.OnInit(entity);
        unit.GetCustomComponent<NylAStar>()?.SetPosition(ZqEngineTools.EntityToEngine(entity.Position), ZqEngineTools.EntityToEngine(entity.Rotation));
        if (agent.IsControlMonster)
            agent.AvatarAgent?.ClientEntityReady(agent.agentId);
    }

    /// <summary>Announces a boss that comes in so many milliseconds.</summary>
    public static void OnBossIncoming(int monsterId, Vector3 position, int time)
    {
        if (Config_MonsterBasis.GetData(monsterId) is { BossImage: > 0 } row)
            NylEventTrigger.Diepatch(EventTriggerType.BossIncoming, row, (int)Math.Round(time / 1000.0), position);
    }

    static void Assemble(int monsterId, Vector3 position, Vector3 rotation, string? action, Action<NylUnit> created)
    {
        if (Config_MonsterBasis.GetData(monsterId) is not { } row)
        {
            Log.Error($"ID为:{monsterId} 的Npc无法找到对应的资源.");
            return;
        }
        if (TakeObject(row) is not { } unit)
            return;
        OnInitMonsterData(unit, row, position, rotation, created);
        if (unit.RendererTransform.Exists())
            ShowMonster(unit, unit.RendererTransform, action);
        else
            OnLoadMonsterModel(unit, row, action);
    }

    static NylUnit? TakeObject(Config_MonsterBasis row)
    {
        NylUnit? unit = null;
        MonsterPool.Load<NylUnit>(row.UID, kept => unit = kept);
        if (unit != null)
        {
            unit.OnInit();
            OnAddComponent(unit);
            unit.AddCustomComponent<NylPreLoadMgr>();
            return unit;
        }
        CreateEmptyObj(row.MonsterModle ?? "", row.UID, made => unit = made);
        if (unit == null)
            return null;
        unit.SetLayer(ZqLayerMask.MonsterLayer);
        MonsterPool.OnPopMap(unit);
        return unit;
    }

    static void OnInitMonsterData(NylUnit unit, Config_MonsterBasis row, Vector3 position, Vector3 rotation, Action<NylUnit> created)
    {
        unit.RestNetPositionAndRot(position, rotation);
        (unit.MonsterBasisData, unit.Camp, unit.SearchEnemyRang, unit.ChaseEnemyRang) = (row, row.Camp, row.SearchEnemyRang, row.ChaseEnemyRang);
        (unit.Born, unit.BornTurn) = (position, unit.Transform.Rotation);
        // The object's last unit has left it without life. An entity brings its own.
        (unit.NetId, unit.Lv, unit.MaxHp) = (0, 1, Math.Max(1, NylConfigProvider.MonsterDict.Get(row.AttrGroupId, 1)?.HPInit ?? 0));
        unit.Hp = unit.MaxHp;
        created(unit);
        unit.GetCustomComponent<NylSkillMgr>()?.InitDefaultSkill(false);
        unit.AddCustomComponent<NylNetShadowMgr>();
        ZqEngineTools.SetLayer(unit.Object, ZqLayerMask.HideEffectLayer, spareEffects: true);
        unit.After(row.InvisibleTime, () => Reveal(unit, row));
        BundleMonsterAttr(unit, row);
    }

    static void Reveal(NylUnit unit, Config_MonsterBasis row)
    {
        if (unit.IsHide)
            return;
        if (row.IsShadow)
            unit.SetLayer(ZqLayerMask.UnitLayer);
        ZqEngineTools.SetLayer(unit.Object, row.IsShadow ? ZqLayerMask.UnitLayer : ZqLayerMask.MonsterLayer, spareEffects: true);
    }

    static void BundleMonsterAttr(NylUnit unit, Config_MonsterBasis row)
    {
        unit.UnitRoleData = NylConfigProvider.MonsterDict.Get(row.AttrGroupId, unit.Lv);
        unit.UnitType = unit.UnitRoleData?.AttackType ?? ZqSpeciesType.Special;
        ComponentsSort(unit);
    }

    static void OnLoadMonsterModel(NylUnit unit, Config_MonsterBasis row, string? action) =>
        NylSingle.GetSingle<NylExplorerMgr>()!.OnAsyncCreate(row.MonsterModle, model =>
        {
            // The object may have served two units meanwhile, which have both asked for a model.
            if (!unit.Exists() || unit.RendererTransform.Exists())
            {
                model.Destroy();
                return;
            }
            if (!model.Exists())
                return;
            Hang(model, unit);
            ShowMonster(unit, model.Transform, action);
        });

    static void ShowMonster(NylUnit unit, Transform model, string? action)
    {
        unit.AddCustomComponent<NylAutoChatMgr>();
        unit.OnReset(model);
        unit.GetCustomComponent<NylAnimatorMgr>()?.PlayAction(action);
    }
}
