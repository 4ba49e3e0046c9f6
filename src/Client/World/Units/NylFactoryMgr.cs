using System.Numerics;
using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>Makes the units of the world and knows those that are there: all, by kind, and by the id of their entity on the servers.</summary>
public static partial class NylFactoryMgr
{
    /// <summary>
    /// What every unit has, in the order in which its parts wake, are ticked and end: the class under which a component is asked for, and the class that it is.
    /// </summary>
    static readonly (Type Key, Type Component)[] baseSet =
    [
        (typeof(NylLifeMgr), typeof(NylLifeMgr)),
        (typeof(NylAStar), typeof(NylAStar)),
        (typeof(NylBuffMgr), typeof(NylBuffMgr)),
        (typeof(NylMagicMgr), typeof(NylMagicMgr)),
        (typeof(NylNetAgent), typeof(NylNetAgent)),
        (typeof(NylAnimatorMgr), typeof(NylFishAnimatorMgr)),
        (typeof(NylSkillMgr), typeof(NylSkillMgr)),
        (typeof(NylMoveMgr), typeof(NylMoveMgr)),
    ];

    static readonly Map<int, string> NumberMap = new(100);

    /// <summary>Ticked from the last to the first, as a unit may leave the list in its own tick.</summary>
    public static List<NylUnit> AllUnits { get; } = new(200);

    public static List<NylUnit> playerComponents { get; } = new(100);

    public static List<NylUnit> monsterComponents { get; } = new(100);

    /// <summary>Also among the monsters.</summary>
    public static List<NylUnit> bossComponents { get; } = [];

    public static List<NylUnit> npcComponents { get; } = new(100);

    public static Map<long, NylUnit> UnitAgentMap { get; } = new(200);

    /// <summary>Prepares the texts of 0 to 99, which are shown all the time.</summary>
    public static void OnMakerNumber()
    {
        for (int i = 0; i < 100; i++)
            NumberMap[i] = i.ToString();
    }

    /// <summary>A number as text; those up to 99 are not made anew.</summary>
    public static string NumberText(int number) => NumberMap.TryGetValue(number, out string? text) ? text : number.ToString();

    /// <summary>The unit of an entity. It may have ended meanwhile: test it.</summary>
    public static NylUnit? GetUnitByGuid(long guid) => UnitAgentMap.TryGetValue(guid, out var unit) ? unit : null;

    /// <summary>The player's own unit. Its scene gives it a model.</summary>
    public static void CreateMasterPlayer(int roleId, int aiPath, Vector3 position, Vector3 rotation, Action<NylUnit?> created)
    {
        if (Config_UnitsBasis.ClonedData(roleId) is not { } row)
            return;
        if (string.IsNullOrEmpty(row.BattlePrefab?.Path))
        {
            Log.Error("CreateEmptyObj Path Error:" + row.BattlePrefab?.Path);
            created(null);
            return;
        }
        var unit = AddComponent(new SceneObject("master"), roleId, aiPath, true);
        unit.IsMaster = true;
        unit.RestNetPositionAndRot(position, rotation);
        FillPlayer(unit, row, position);
        unit.SetLayer(Layers.Number("Player"));
        unit.AddCustomComponent<NylAutoAttack>();
        if (Gate.Instance.Player is { } player)
            unit.GetCustomComponent<NylNetAgent>()!.EntityAgent = player;
        ComponentsSort(unit);
        created(unit);
        unit.AddCustomComponent<NylPreLoadMgr>();
    }

    /// <summary>Another player, who has come into the room.</summary>
    public static void CreateWorldPlayer(int roleId, int aiPath, Vector3 position, Vector3 rotation, Entity entity)
    {
        if (Config_UnitsBasis.GetData(roleId) is not { } row)
            return;
        string model = row.BattlePrefab?.LodPath is { Length: > 0 } simple ? simple : row.BattlePrefab?.Path ?? "";
        CreateEmptyObj(model, roleId, unit =>
        {
            if (unit == null)
                return;
            unit.SetLayer(Layers.Number("Role"));
            unit.RestNetPositionAndRot(position, rotation);
            FillPlayer(unit, row, position);
            unit.AddCustomComponent<NylMasterShadowMgr>();
            unit.GetCustomComponent<NylNetAgent>()!.OnWorldInit(entity);
            ComponentsSort(unit);
            unit.GetCustomComponent<NylSkillMgr>()!.InitDefaultSkill(false);
            NylSingle.GetSingle<NylExplorerMgr>()!.OnAsyncCreate(model, loaded => GiveModel(unit, loaded));
        });
    }

    /// <summary>An object with a unit on it, or none without a model to show.</summary>
    public static void CreateEmptyObj(string path, int unitId, Action<NylUnit?> created) =>
        created(path.Length == 0 ? null : AddComponent(new SceneObject(unitId.ToString()), unitId, 0, false));

    public static NylUnit AddComponent(SceneObject obj, int unitId, int aiPath, bool isPlayer)
    {
        var unit = obj.AddComponent<NylUnit>();
        OnAddComponent(unit);
        unit.UnitId = unitId;
        return unit;
    }

    public static void OnAddComponent(NylUnit unit)
    {
        foreach (var (key, component) in baseSet)
            unit.AddCustomComponent(key, component);
    }

    public static void ComponentsSort(NylUnit unit)
    {
        if (ListOf(unit.UnitType) is { } kind)
            kind.Add(unit);
        if (unit.UnitType == ZqSpeciesType.Boss)
            bossComponents.Add(unit);
        AllUnits.Add(unit);
    }

    /// <summary>The unit's entity is gone. It is ticked until it ends.</summary>
    public static void RemoveComponentsSort(NylUnit unit)
    {
        ListOf(unit.UnitType)?.Remove(unit);
        if (unit.UnitType == ZqSpeciesType.Boss)
            bossComponents.Remove(unit);
        // The id may stand for a newer unit by now.
        if (GetUnitByGuid(unit.NetId) == unit)
            UnitAgentMap.Remove(unit.NetId);
        NylEventTrigger.Diepatch(EventTriggerType.NetDestructionAgent, unit);
    }

    /// <summary>Destroys the units of all entities and forgets the rest.</summary>
    public static void ClearMap()
    {
        for (UnitAgentMap.Begin(); UnitAgentMap.Next();)
        {
            if (UnitAgentMap.Value.Exists())
                UnitAgentMap.Value.Object.Destroy();
        }
        ClearMapData();
    }

    public static void ClearMapData()
    {
        AllUnits.Clear();
        playerComponents.Clear();
        monsterComponents.Clear();
        bossComponents.Clear();
        UnitAgentMap.Clear();
        SnycTrigger.Clear();
        WaitActiveBases.Clear();
        TidyHeads();
    }

    static List<NylUnit>? ListOf(ZqSpeciesType kind) => kind switch
    {
        ZqSpeciesType.Role => playerComponents,
        ZqSpeciesType.Npc => npcComponents,
        ZqSpeciesType.Mount => null,
        _ => monsterComponents,
    };

    static void FillPlayer(NylUnit unit, Config_UnitsBasis row, Vector3 position)
    {
        unit.UnitRoleData = Config_Roles.GetData(row.RoleId);
        unit.UnitBasisData = row;
        unit.UnitType = ZqSpeciesType.Role;
        unit.IsPlayer = true;
        unit.Born = position;
        unit.BornTurn = unit.Transform.Rotation;
        unit.ChaseEnemyRang = row.ChaseEnemyRang;
        unit.SearchEnemyRang = row.SearchEnemyRang;
    }

    /// <summary>A player without a model takes part all the same.</summary>
    static void GiveModel(NylUnit unit, SceneObject? model)
    {
        if (!unit.Exists())
        {
            model.Destroy();
            return;
        }
        if (!model.Exists())
        {
            unit.isRest = true;
            return;
        }
        Hang(model, unit);
        unit.OnReset(model.Transform);
    }

    static void Hang(SceneObject model, NylUnit unit)
    {
        model.Transform.SetParent(unit.Transform, keepWorldPose: false);
        model.Transform.LocalPosition = Vector3.Zero;
    }
}
