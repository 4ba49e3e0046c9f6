using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// A player, fish, monster or NPC in the world. Kinds differ by their values and by their components only. The object outlives the unit: with its
/// model in place it serves the next one, from <see cref="OnInit"/> to <see cref="OnActive"/>. Units are ticked by the scene, not by the engine.
/// </summary>
public sealed partial class NylUnit : Component
{
    const string EffectLayer = "Effect";

    int hp = 1000;
    int mp = 100;
    int shieldHp;
    int sumHp;
    NylUnit? mCurrentLockTarget;
    NylExpressionMgr? expression;

    /// <summary>The server's id of the entity that the unit stands for; 0 for none.</summary>
    public long NetId { get; set; }

    /// <summary>The row it was made from: of <see cref="Config_UnitsBasis"/> for players, of <see cref="Config_MonsterBasis"/> for others.</summary>
    public int UnitId { get; set; }

    public ZqSpeciesType UnitType { get; set; }

    public ZqCamp Camp { get; set; }

    public bool IsPlayer { get; set; }

    /// <summary>The unit of the player at this machine.</summary>
    public bool IsMaster { get; set; }

    [ForOthers]
    public bool IsNpc { get; set; }

    public int Lv { get; set; }

    [ForOthers]
    public int CharactarId { get; set; }

    /// <summary>The trigger that made the unit, and the unit's place among those it made.</summary>
    public int TriggerId { get; set; }

    public int index { get; set; }

    public Config_Roles? UnitRoleData { get; set; }

    public Config_UnitsBasis? UnitBasisData { get; set; }

    public Config_MonsterBasis? MonsterBasisData { get; set; }

    public string PlayerName => GetCustomComponent<NylNetAgent>()?.NetName ?? "";

    [ForOthers]
    public bool IsMonster => UnitRoleData?.AttackType == ZqSpeciesType.Monster;

    public bool IsBoss => UnitRoleData?.AttackType == ZqSpeciesType.Boss;

    [ForOthers]
    public bool IsEliteMonster => UnitRoleData?.AttackType == ZqSpeciesType.EliteMonster;

    /// <summary>How deep below the surface a fish swims.</summary>
    public float Depth => MonsterBasisData?.Depth ?? 0;

    public int MaxHp { get; set; } = 10000;

    public int MaxMp { get; set; } = 500;

    public int Hp
    {
        get => hp;
        set
        {
            hp = Math.Min(value, MaxHp);
            SumHp = hp + Math.Max(shieldHp, 0);
        }
    }

    public int ShieldHp
    {
        get => shieldHp;
        set
        {
            shieldHp = value;
            SumHp = hp + Math.Max(value, 0);
        }
    }

    /// <summary>Life and shield together.</summary>
    public int SumHp
    {
        get => sumHp;
        set
        {
            sumHp = value;
            SumHpChanged.Raise();
        }
    }

    public int Mp
    {
        get => mp;
        set
        {
            mp = Math.Min(value, MaxMp);
            SumMpChanged.Raise();
        }
    }

    public Signal SumHpChanged { get; } = new();

    public Signal SumMpChanged { get; } = new();

    public int IgnoreDamage { get; set; }

    /// <summary>Lets buffs act on the dead unit.</summary>
    public bool isRebornBuff { get; set; }

    public Map<int, int> ShieldMap { get; } = new();

    /// <summary>On its way out of the game, as a fish that a special death carries off: no longer alive.</summary>
    public bool IsInterim { get; set; }

    public bool IsAlive => !IsInterim && hp > 0;

    public NylUnit? CurrentLockTarget
    {
        get => mCurrentLockTarget.OrNone();
        set => mCurrentLockTarget = value;
    }

    [ForOthers]
    public NylUnit? TempTarget { get; set; }

    /// <summary>While this is the player's own unit, the camera shakes with this one.</summary>
    public NylUnit? BeKillTarget { get; set; }

    /// <summary>Where the present cast aims.</summary>
    public Vector3 LockTargetPoint { get; set; }

    public bool IgnoreTarget { get; set; }

    public bool IsForbidAttack { get; set; }

    public ZqUnitSelectMask selectMask { get; set; }

    public float SearchEnemyRang { get; set; }

    public float ChaseEnemyRang { get; set; }

    /// <summary>The team's soul mate of this player.</summary>
    public NylUnit? Soulmate { get; set; }

    [ForOthers]
    public int SoulmateBuff { get; set; }

    /// <summary>How near the soul mate has to be.</summary>
    public float LockDistance { get => field > 0 ? field : NylGameCommon.GetConstantConfValue(ZqConstantType.PassiveOfPastorDistance); set; }

    /// <summary>Plays effects and sounds on the unit. It stays with the object.</summary>
    public NylExpressionMgr Expression => expression ??= NylExpressionPool.CreateEmpty(this);

    [ForOthers]
    public NylFollowMaster? FollowMaster { get; set; }

    [ForOthers]
    public bool Interaction { get; set; }

    [ForOthers]
    public bool IsPull { get; set; }

    [ForOthers]
    public bool IsBackstab { get; set; }

    public float Speed { get; set; }

    public Vector3 Born { get; set; }

    public Quaternion BornTurn { get; set; } = Quaternion.Identity;

    /// <summary>The layer on which the unit is drawn when it is not hidden.</summary>
    public int Layer { get; private set; }

    [ForOthers]
    public SceneObject mGameObject => Object;

    public Transform mTransform => Transform;

    /// <summary>The model, once it is there; it stays with the object from one unit to the next.</summary>
    public Transform? RendererTransform { get; private set; }

    /// <summary>The model is in place. Only then is the unit ticked.</summary>
    public bool isRest { get; set; }

    [ForOthers]
    public bool IsReset => isRest;

    /// <summary>From <see cref="OnInit"/> to <see cref="OnActive"/>.</summary>
    public bool CheckActive { get; private set; }

    /// <summary>Counts the units that the object has served.</summary>
    public int Life { get; private set; }

    public bool IsHide { get; private set; }

    /// <summary>The room that the unit takes up; none before the model has brought it.</summary>
    public Capsule? CharacterController => Object.GetComponent<Capsule>();

    public float CharacterHeight => CharacterController?.Height ?? 0;

    public float CharacterRadius => CharacterController?.Radius ?? 0;

    public Vector3 BloodBarPosition => Transform.Position + new Vector3(0, CharacterHeight + 0.3f, 0);

    public Vector3 DamageNumberPosition => Transform.Position + new Vector3(0, CharacterHeight + 0.4f, 0);

    /// <summary>The object has its slots for hits and plates.</summary>
    public bool GenerateSlot { get; private set; }

    public void OnInit()
    {
        IsHide = IsForbidAttack = IsInterim = false;
        BeKillTarget = CurrentLockTarget = null;
        IgnoreDamage = 0;
        CheckActive = true;
        TakeComponentStores();
    }

    /// <summary>The model hangs below the unit: the unit comes to life.</summary>
    public void OnReset(Transform? model)
    {
        if (!model.Exists())
            return;
        OnGenerateSlot(model);
        RendererTransform = model;
        Footstep = model.Find("Bip001/Bip001 Footsteps");
        ZqEngineTools.SetLayer(model.Object, Object.Layer, spareEffects: true);
        if (CustomMap == null)
        {
            // The unit was given up while its model was on the way.
            ReturnToPool();
            return;
        }
        foreach (var (_, component) in CustomMap)
            component.OnReset(model);
        isRest = true;
        if (MonsterBasisData is { CarryBgm: > 0 } row)
            NylSingle.GetSingle<NylSceneMgr>()?.OnSwitchBgm(row.CarryBgm);
        NylEventTrigger.Diepatch(EventTriggerType.NetGenerateAgent, this);
    }

    /// <summary>Takes over the room that the model takes up, and marks where effects and name plates hold on. Once for each object.</summary>
    public void OnGenerateSlot(Transform model)
    {
        if (GenerateSlot)
            return;
        GenerateSlot = true;
        float height = 0;
        var center = Vector3.Zero;
        if (model.Object.GetComponent<Capsule>() is { } body)
        {
            var scale = model.LocalScale;
            var own = Object.AddComponent<Capsule>();
            own.Center = center = body.Center with { Y = body.Center.Y * scale.Y };
            own.Height = height = body.Height * scale.Y;
            own.Radius = body.Radius * scale.X;
            body.DestroyNow();
        }
        AddSlot("hitslot", new Vector3(0, height / 2, 0));
        AddSlot("topSlot", center with { Y = height });
    }

    /// <summary>Keeps the unit in the game but out of sight.</summary>
    public void OnHide()
    {
        IsHide = true;
        ZqEngineTools.SetLayer(Object, Layers.Number("MiniMap"), spareEffects: false);
    }

    /// <summary>Ends the unit. The object stays, for another one or to be destroyed.</summary>
    public void OnActive()
    {
        if (CheckActive)
        {
            isRest = CheckActive = false;
            Life++;
            SumHpChanged.RemoveAll();
            SumMpChanged.RemoveAll();
            if (UnitType == ZqSpeciesType.Npc)
                NylFactoryMgr.RemoveComponentsSort(this);
            Transform.KillTweens();
            Transform.LocalScale = Vector3.One;
            OnRecyclingData();
        }
        NylFactoryMgr.AllUnits.Remove(this);
    }

    /// <summary>Ends the unit, and keeps its object for the next one of its kind.</summary>
    public void ReturnToPool() => NylSingle.GetSingle<NylPoolMgr>()!.Push<NylMonsterPool>(UnitId, this);

    /// <summary>Whether the object still serves the unit that it did at this <see cref="Life"/>.</summary>
    public bool Lasts(int life) => this.Exists() && CheckActive && Life == life;

    /// <summary>Calls back after so many milliseconds, without any inside this call, unless the unit has ended by then.</summary>
    /// <returns>The timer.</returns>
    public int After(long delay, Action call)
    {
        int life = Life;
        return NylSingle.GetSingle<NylTimerMgr>()!.AfterMilliseconds(delay, () =>
        {
            if (Lasts(life))
                call();
        });
    }

    /// <summary>Whether the player's soul mate is near.</summary>
    [ForOthers]
    public bool IsSoulmate()
    {
        if (NylGameCore.Instance?.NetMgr.IsConnectedToInternet != true)
            Soulmate = GetCustomComponent<NylNetAgent>()?.GetSoulPartners();
        return NylEngineCommon.GetHorizontalDis(this, Soulmate) <= LockDistance;
    }

    public void SetActive(bool status) => Object.IsActive = status;

    /// <summary>The object alone moves to the layer, not what is below it.</summary>
    public void SetLayer(int layer) => Layer = Object.Layer = layer;

    protected override void OnCreated()
    {
        Layer = Object.Layer;
        Netransform = Transform;
        OnInit();
        CreateZeroSlot();
    }

    protected override void OnDisabled() => NylEventTrigger.Diepatch(EventTriggerType.BeHide, this);

    protected override void OnDestroyed() => OnActive();

    void CreateZeroSlot() => AddSlot("zero", Vector3.Zero).SetAsFirst();

    void OnRecyclingData()
    {
        expression?.UnLoad();
        // A scene that is left takes its units out of the list first, and ends with the music that it had.
        if (MonsterBasisData is { CarryBgm: > 0 } && NylFactoryMgr.AllUnits.Contains(this))
            NylSingle.GetSingle<NylSceneMgr>()?.OnSwitchBgm(0);
        ReturnComponents();
        banList.Clear();
        banDebuff.Clear();
        ShieldMap.Clear();
    }

    Transform AddSlot(string name, Vector3 position)
    {
        var slot = new SceneObject(name, Transform) { Layer = Layers.Number(EffectLayer) };
        slot.Transform.LocalPosition = position;
        return slot.Transform;
    }
}
