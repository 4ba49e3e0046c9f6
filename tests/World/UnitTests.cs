/*
 * Checks a unit without any server: its components, life, bans, model, end, camps and events.
 * xUnit makes a new instance for each test, so the constructor prepares a fresh world and the
 * static managers, and Dispose empties them again so that no unit or listener reaches the next
 * test. Tests start from NewUnit, which has no model, and call GiveModel where ticking matters.
 * The Probe classes record what a unit does to its components, and the tests read those records.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.GameWorld;

public sealed class UnitTests : IDisposable
{
    readonly World _world = new();

    public UnitTests()
    {
        GameTypes.Register();
        NylCircularData.OnInit();
        NylUnitTools.OnInit();
        NylEventTrigger.OnInit();
    }

    /// <summary>
    /// The managers are static and outlive this instance, so their units and listeners must be
    /// cleared here as well as the world.
    /// </summary>
    public void Dispose()
    {
        _world.Dispose();
        NylFactoryMgr.ClearMapData();
        NylUnitTools.ClearEvent();
        NylEventTrigger.ClearEvent();
    }

    [Fact]
    public void Five_components_are_ticked_and_more_are_only_kept()
    {
        var unit = NewUnit();
        Probe?[] probes =
        [
            unit.AddCustomComponent<Probe1>(), unit.AddCustomComponent<Probe2>(), unit.AddCustomComponent<Probe3>(), unit.AddCustomComponent<Probe4>(),
            unit.AddCustomComponent<Probe5>(), unit.AddCustomComponent<Probe6>(),
        ];
        // Without a model the unit ticks nothing, although the probes have asked for updates.
        unit.OnUpdate();
        Assert.All(probes, probe => Assert.Equal(0, probe!.Ticks));
        GiveModel(unit);
        unit.OnUpdate();
        // Five is the limit, in the order of adding: the sixth probe gets no tick but can still be
        // found.
        Assert.Equal([1, 1, 1, 1, 1, 0], probes.Select(probe => probe!.Ticks));
        Assert.Same(probes[5], unit.GetCustomComponent<Probe6>());

        unit.RemoveCustomComponent<Probe1>();
        var other = NewUnit();
        // The removed component is handed out again instead of a new one. OnAwake has set its
        // Ticks from 1 back to 0, which the next checks rely on.
        Assert.Same(probes[0], other.AddCustomComponent<Probe1>());
        GiveModel(other);
        // The old unit is updated while the probe belongs to the other one; had it kept a
        // reference, Ticks would be 1 here.
        unit.OnUpdate();
        Assert.Equal(0, probes[0]!.Ticks);
        other.OnUpdate();
        Assert.Equal(1, probes[0]!.Ticks);
    }

    [Fact]
    public void A_component_may_stand_in_for_another_class_and_is_added_once()
    {
        var unit = NewUnit();
        // The component is filed under the class passed in, not under its own. Asking for Probe1
        // therefore finds it, adding Probe1 returns it again, and asking for SpecialProbe finds
        // nothing.
        var special = unit.AddCustomComponent<SpecialProbe>(typeof(Probe1));
        Assert.Same(special, unit.GetCustomComponent<Probe1>());
        Assert.Same(special, unit.AddCustomComponent<Probe1>());
        Assert.Null(unit.GetCustomComponent<SpecialProbe>());
        Assert.IsType<NylNetAgent>(unit.AddCustomComponent("NylNetAgent"));
        // An unknown class name gives null rather than an exception.
        Assert.Null(unit.AddCustomComponent("NylNothing"));
    }

    /// <summary>
    /// With a maximum of 1000, life of 5000 is cut to 1000 and a shield of 20 makes the sum 1020.
    /// There is no lower limit, so -7 stays, and a negative shield takes nothing away: 100 and -5
    /// give 100.
    /// </summary>
    [Theory]
    [InlineData(5000, 20, 1000, 1020)]
    [InlineData(-7, 0, -7, -7)]
    [InlineData(100, -5, 100, 100)]
    public void Life_has_an_upper_limit_and_a_shield_adds_to_it(int hp, int shield, int shownHp, int sum)
    {
        var unit = NewUnit();
        int changes = 0;
        unit.SumHpChanged.Add(() => changes++);
        (unit.MaxHp, unit.ShieldHp, unit.Hp) = (1000, shield, hp);
        // The three assignments raise the event twice, even when the shield is set to 0.
        Assert.Equal((shownHp, sum, 2), (unit.Hp, unit.SumHp, changes));
        // Mana is held to its own maximum and does not touch the sum of life, so the count stays
        // at 2.
        unit.Mp = 10_000;
        Assert.Equal((unit.MaxMp, 2), (unit.Mp, changes));
    }

    [Fact]
    public void A_ban_lasts_until_its_last_cause_is_gone()
    {
        var unit = NewUnit();
        var probe = unit.AddCustomComponent<Probe1>()!;
        unit.AddBanType(ZqEBanType.All);
        unit.AddBanType(ZqEBanType.All);
        // Bans are counted: after two additions, one removal leaves the ban standing, and the
        // components are told nothing of it.
        unit.RemoveBanType(ZqEBanType.All);
        Assert.True(unit.GetBeBanType(ZqEBanType.All));
        Assert.Equal([BanChange.Added, BanChange.Added], probe.Bans);
        unit.RemoveBanType(ZqEBanType.All);
        // Only the removal that takes the last cause away reports Ended.
        Assert.Equal(BanChange.Ended, probe.Bans[^1]);
    }

    [Fact]
    public void A_model_brings_the_units_size_and_the_places_for_effects()
    {
        var unit = NewUnit();
        var model = new SceneObject("model", unit.Transform);
        model.Transform.LocalScale = new Vector3(2);
        var body = model.AddComponent<Capsule>();
        (body.Center, body.Height, body.Radius) = (new Vector3(0, 1, 0), 3, 0.5f);
        NylUnit? announced = null;
        NylEventTrigger.AddListener(EventTriggerType.NetGenerateAgent, args => announced = args[0] as NylUnit);
        unit.OnReset(model.Transform);
        // The capsule is measured with the model's scale of 2: a height of 3 becomes 6 and a
        // radius of 0.5 becomes 1.
        Assert.Equal((6f, 1f), (unit.CharacterHeight, unit.CharacterRadius));
        // The capsule only supplies the measures; it is taken off the model once they are read.
        Assert.Null(model.GetComponent<Capsule>());
        Assert.Equal(["zero", "model", "hitslot", "topSlot"], Enumerable.Range(0, 4).Select(i => unit.Transform.GetChild(i).Name));
        // Half the height of 6, not the capsule's scaled centre, which would lie at 2.
        Assert.Equal(new Vector3(0, 3, 0), unit.Transform.Find("hitslot")!.LocalPosition);
        Assert.Same(unit, announced);
        // A second reset must reuse the places already there, or the unit would have more than
        // four children.
        unit.OnReset(model.Transform);
        Assert.Equal(4, unit.Transform.ChildCount);
    }

    [Fact]
    public void An_ended_unit_gives_back_its_components_and_knows_its_last_place()
    {
        var unit = NewUnit();
        var probe = unit.AddCustomComponent<Probe1>()!;
        NylFactoryMgr.ComponentsSort(unit);
        // Sets a place that can be recognised, since the unit must still report it after its
        // object is gone.
        unit.RestNetPosition(new Vector3(1, 2, 3));
        unit.Object.DestroyNow();
        Assert.True(probe.IsEnded);
        Assert.Equal(new Vector3(1, 2, 3), unit.NetPosition);
        Assert.Empty(NylFactoryMgr.AllUnits);
        // A destroyed unit accepts no more components, so the freed probe goes to the next unit
        // that asks for its class.
        Assert.Null(unit.AddCustomComponent<Probe1>());
        Assert.Same(probe, NewUnit().AddCustomComponent<Probe1>());
    }

    /// <summary>
    /// Chaos is hostile even to itself, and the mask does not spare it. The two JJC camps are
    /// enemies only until the target's mask matches the one asked about, as the last two rows show.
    /// </summary>
    [Theory]
    [InlineData(ZqCamp.Chaos, ZqCamp.Chaos, ZqUnitSelectMask.NoSkill, true)]
    [InlineData(ZqCamp.Peace, ZqCamp.Enemy, ZqUnitSelectMask.None, false)]
    [InlineData(ZqCamp.Enemy, ZqCamp.Peace, ZqUnitSelectMask.None, false)]
    [InlineData(ZqCamp.Chaos, ZqCamp.Peace, ZqUnitSelectMask.None, false)]
    [InlineData(ZqCamp.Friend, ZqCamp.Friend, ZqUnitSelectMask.None, false)]
    [InlineData(ZqCamp.JJCCamp1, ZqCamp.JJCCamp2, ZqUnitSelectMask.None, true)]
    [InlineData(ZqCamp.JJCCamp1, ZqCamp.JJCCamp2, ZqUnitSelectMask.NoSkill, false)]
    public void Camps_decide_who_is_an_enemy(ZqCamp own, ZqCamp target, ZqUnitSelectMask spared, bool isEnemy)
    {
        var unit = NewUnit();
        (unit.Camp, unit.selectMask) = (target, spared);
        Assert.Equal(isEnemy, NylUnitTools.IsEnemy(unit, own, ZqUnitSelectMask.NoSkill));
    }

    /// <summary>
    /// Camp and kind must both fit. These units count as Npc, so an enemy is refused when the skill
    /// wants a Player or a Summon, and two units of Chaos are not friends.
    /// </summary>
    [Theory]
    [InlineData(ZqCamp.Friend, ZqCamp.Friend, ZqTargetType.Friend, ZqRelationType.Npc, true)]
    [InlineData(ZqCamp.Chaos, ZqCamp.Chaos, ZqTargetType.Friend, ZqRelationType.Npc, false)]
    [InlineData(ZqCamp.Friend, ZqCamp.Enemy, ZqTargetType.Enemy, ZqRelationType.Player, false)]
    [InlineData(ZqCamp.Friend, ZqCamp.Neutral, ZqTargetType.Neutrality, ZqRelationType.AllTarget, true)]
    [InlineData(ZqCamp.Friend, ZqCamp.Enemy, ZqTargetType.AllTarget, ZqRelationType.Summon, false)]
    public void A_skill_chooses_its_targets_by_camp_and_kind(ZqCamp own, ZqCamp other, ZqTargetType type, ZqRelationType relation, bool isTarget)
    {
        var (attacker, target) = (NewUnit(), NewUnit());
        (attacker.Camp, target.Camp) = (own, other);
        Assert.Equal(isTarget, attacker.IsTarget(target, type, relation));
        // A unit is its own friend in every row, even in Chaos, where another unit of the same
        // camp is not.
        Assert.True(attacker.IsTarget(attacker, ZqTargetType.Friend, ZqRelationType.AllTarget));
    }

    [Fact]
    public void Events_of_a_unit_reach_its_listeners_of_that_moment()
    {
        var unit = NewUnit();
        unit.NetId = 7;
        var heard = new List<string>();
        // Listeners that came and went before leave no trace in the order.
        List<CheckBuffBackCall> former = [(_, _) => heard.Add("first"), (_, _) => heard.Add("second")];
        former.ForEach(listener => NylUnitTools.AddListener(unit, ZqUnitEventType.ChangeState, listener));
        former.ForEach(listener => NylUnitTools.RemoveEvent(unit, ZqUnitEventType.ChangeState, listener));
        int depth = 0;
        CheckBuffBackCall? once = null;
        // Removes itself while the event is being sent. The listener after it must still hear
        // State_Run, and only that one hears State_Die.
        once = (_, _) =>
        {
            heard.Add("once");
            NylUnitTools.RemoveEvent(unit, ZqUnitEventType.ChangeState, once);
        };
        NylUnitTools.AddListener(unit, ZqUnitEventType.ChangeState, once);
        NylUnitTools.AddListener(unit, ZqUnitEventType.ChangeState, (_, args) => heard.Add($"{args[0]}"));
        NylUnitTools.Diepatch(ZqUnitEventType.ChangeState, unit, ZqUnitState.State_Run);
        NylUnitTools.Diepatch(ZqUnitEventType.ChangeState, unit, ZqUnitState.State_Die);
        Assert.Equal(["once", "State_Run", "State_Die"], heard);

        // Sends the same event from within its own listener, which would never end without a limit
        // on nesting.
        NylUnitTools.AddListener(unit, ZqUnitEventType.BanAll, (_, _) =>
        {
            depth++;
            NylUnitTools.Diepatch(ZqUnitEventType.BanAll, unit);
        });
        NylUnitTools.Diepatch(ZqUnitEventType.BanAll, unit);
        // The outer call and four nested ones make 5. The second round reaches 10, so the limit
        // applies to nesting and is free again once the calls return.
        Assert.Equal(5, depth);
        NylUnitTools.Diepatch(ZqUnitEventType.BanAll, unit);
        Assert.Equal(10, depth);
    }

    static NylUnit NewUnit() => new SceneObject("unit").AddComponent<NylUnit>();

    static void GiveModel(NylUnit unit) => unit.OnReset(new SceneObject("model", unit.Transform).Transform);

    public abstract class Probe : NylCustomBase
    {
        public int Ticks { get; private set; }

        public bool IsEnded { get; private set; }

        public List<BanChange> Bans { get; } = [];

        /// <summary>
        /// Runs whenever a unit receives the component, also when it is used again, so the record
        /// of an earlier owner does not count.
        /// </summary>
        public override void OnAwake(NylUnit own)
        {
            base.OnAwake(own);
            IsUpdate = true;
            (Ticks, IsEnded) = (0, false);
        }

        public override void OnUpdate() => Ticks++;

        public override void Destroy() => IsEnded = true;

        public override void OnBan(ZqEBanType code, BanChange change) => Bans.Add(change);
    }

    /// <summary>
    /// A unit keeps one component per class, hence a class for each probe. This one is left open
    /// because SpecialProbe must be able to take its place.
    /// </summary>
    public class Probe1 : Probe;

    public sealed class Probe2 : Probe;

    public sealed class Probe3 : Probe;

    public sealed class Probe4 : Probe;

    public sealed class Probe5 : Probe;

    public sealed class Probe6 : Probe;

    public sealed class SpecialProbe : Probe1;
}
