/*
 * Plays the seat's winnings: amounts, flying coins and goods, envelopes, the special deaths of
 * fish, and the effects of skills. OnFishingSuccessful and OnFishingSkill start them from events,
 * and each effect is set up in the callback of its load. OnUpdateFlights then moves the coins and
 * goods every frame and ends the rage flames when their time is up. Special deaths are kept in
 * effDic by effect id and end through EndDieEff, whether by their own callback, by a successor of
 * the same id or by EndRewards when the seat is left.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Shows what the seat's player has won, and the skills that he casts.</summary>
public sealed partial class NylFishingGunAgent
{
    const int GoldSound = 8003017, CoinSound = 210017;
    const int Coin = 8005016, Goods = 9006016, Envelope = 7051016, Rage = 9010016;
    const float Scatter = 1.2f, FlightSize = 1.08f;

    /// <summary>The others' special deaths are this much smaller, and lie this much nearer to their guns: the pond is the player's.</summary>
    const float OthersShare = 0.55f;

    /// <summary>How large the player's long shows play on by his gun, and the others' by theirs, which are small already.</summary>
    const float AsideSize = 0.45f, OthersAsideSize = 0.65f;

    /// <summary>Their places, seen from the gun, x towards the window's nearer side. The first hides least of the pond.</summary>
    static readonly Vector2[] asides = [new(2.7f, 2.3f), new(-2.9f, 2.1f), new(0, 3)];

    /// <summary>The id of the show at each of those places, or 0.</summary>
    readonly int[] asideIds = new int[asides.Length];

    /// <summary>
    /// Coins and goods under way or still waiting for their delay.
    /// </summary>
    readonly List<Flight> flights = [];

    /// <summary>The special deaths that are shown, one of each kind.</summary>
    readonly Dictionary<int, NylEffectPoolController> effDic = [];

    PooledEffect rageEff;
    double rageEnd;

    /// <summary>Where special deaths begin.</summary>
    [Setting]
    public Transform Stage { get; set; } = null!;

    Vector2 BatteryPoint => BatteryNode.Position.AsVector2();

    void OnFishingSuccessful(object?[] args)
    {
        if (args[0] != Own || args[1] is not NylUnit fish || !fish.Exists() || args[2] is not Config_Props item)
            return;
        long count = Convert.ToInt64(args[3]);
        // A fish that is no longer in the map has no place to show winnings from, but it still
        // gets its last words below.
        if (FishAgentMap.TryGetValue(fish, out var agent))
        {
            if (item.ItemSmall == ZqMaterialSubType.GambleGold)
                ShowGold(fish, agent.Point, count);
            else if (item.ItemSmall == ZqMaterialSubType.GambleEnvelope)
                OnPropUpAni(count);
            else
                OnFlyGoodsAni(item, count, agent.Point);
        }
        OnDeathChat(fish);
    }

    void ShowGold(NylUnit fish, Vector2 point, long gold)
    {
        FishingShooting.PlayOnce(GoldSound);
        ShowAmount(fish, point, "+" + Money.Text(gold));
        OnFlyGoldAni(fish, point);
        LoadDieEff(fish, gold);
    }

    /// <summary>Those of a chain come together, so they are smaller and give way to each other.</summary>
    void ShowAmount(NylUnit fish, Vector2 point, string amount)
    {
        var font = NylGameCommon.FontDictionary.GetValueOrDefault(Oneself ? "CriticalFont" : "CriticalFont_1");
        // Copied now, because the number may be made later, when the unit can already serve
        // another fish.
        var (table, isChained, position) = (FishingShooting, fish.IsInterim, fish.NetPosition);
        NylGameCommon.CreateDamageNumber(number =>
        {
            if (number.node is not { Parent: { } layer } node)
                return;
            if (isChained)
            {
                // Turned from window to layer coordinates, with Z put to 0 so that the number lies
                // flat on its layer.
                var place = layer.ToLocal(new Vector3(table.Amounts.FreeNear(point, table.Sight, Now), 0));
                number.GeneralGlobalGold(amount, place with { Z = 0 }, font, Oneself ? 1.15f : 1);
            }
            else
                number.GeneralGold(amount, position, font, Oneself ? 1.5f : 1);
            // Both kinds take their place, so that later numbers of a chain avoid them. It has to
            // follow the placing, which decides node.Position.
            table.Amounts.Take(node.Position.AsVector2(), Now);
        });
    }

    void OnFlyGoldAni(NylUnit fish, Vector2 start)
    {
        int multiple = MaxMultipleOf(fish), coins = TableRules.CoinCount(multiple);
        // Fish of other types get no burst where they die, only the flying coins. A multiple of 15
        // gives the small burst, 16 the large one.
        if (fish.MonsterBasisData?.FishType == MonsterType.Normal)
            FishingShooting.OnGenerateGold(this, new Vector3(start, 0), isSmall: multiple < 16);
        for (int i = 0; i < coins; i++)
        {
            // Coins leave 0.05 s apart. The division is of whole numbers: 14 coins scatter by 1.2,
            // 30 coins by 3.2.
            this.Load(Coin, (Delay: i * 0.05f, From: start + Stray(Scatter + coins / 15)), static (gun, coin, way) =>
            {
                coin.ShowOwner(gun.Oneself);
                gun.OnFlyTransform(Coin, coin, way.Delay, way.From);
            });
        }
    }

    void OnFlyGoodsAni(Config_Props item, long count, Vector2 start) => this.Load(Goods, (item, count, start), static (gun, goods, drop) =>
    {
        Write(goods, drop.count < 1 ? "" : "X" + drop.count);
        NylLuaUtils.LoadSprite(drop.item.ImagePath, goods.Find("atk_01/01")?.Object.GetComponent<Image>(), native: false);
        gun.OnFlyTransform(Goods, goods, 0.5f, drop.start + Stray(0.8f));
    });

    /// <summary>The envelope goes back to the pool by itself.</summary>
    void OnPropUpAni(long count) => this.Load(Envelope, count, static (gun, envelope, count) =>
    {
        Write(envelope, "X" + count);
        envelope.Place(gun.Transform, gun.avatar.Position.AsVector2());
        // Moves away from the gun's edge: up by 1.8 for a near seat, down by 1.8 for a far one.
        envelope.MoveYTo(envelope.Position.Y + gun.toward * 1.8f, 0.5f).Ease(Ease.OutCubic);
    });

    static void Write(Transform effect, string amount) => effect.Find("atk_01/num")?.Object.GetComponent<Text>()?.Content = amount;

    /// <summary>
    /// A random point in a square, not a circle: a reach of 0.8 gives -0.8 to 0.8 on each axis.
    /// </summary>
    static Vector2 Stray(float reach) => new Vector2(Random.Shared.NextSingle() * 2 - 1, Random.Shared.NextSingle() * 2 - 1) * reach;

    void OnFlyTransform(int id, Transform effect, float delay, Vector2 from)
    {
        // Size 0 hides the effect during its delay; OnUpdateFlights gives it a size once its time
        // is above 0.
        effect.Place(Transform, from, size: 0);
        effect.SetAsFirst();
        flights.Add(new Flight(new PooledEffect(id, effect), from, Now + delay));
    }

    /// <summary>The seat moves them itself: so they find it in a window of any size, and end when it is left.</summary>
    void OnUpdateFlights()
    {
        // Backwards, so that RemoveAt does not make the loop skip a flight.
        for (int i = flights.Count - 1; i >= 0; i--)
        {
            var (effect, from, start) = flights[i];
            // Negative while the delay runs, and then neither branch below touches the effect.
            float time = (float)(Now - start);
            if (time >= TableRules.FlightTime || !effect.Transform.Exists())
            {
                effect.Return();
                flights.RemoveAt(i);
                goldEnd.Object.GetComponent<Particles>()?.Emit(3);
                if (Oneself)
                    FishingShooting.PlayOnce(CoinSound);
            }
            else if (time > 0)
            {
                effect.Transform.Position = new Vector3(TableRules.Flight(from, goldEnd.Position.AsVector2(), toward, time), 0);
                effect.Transform.LocalScale = new Vector3(FlightSize * CanvasFit.UnitsPerWorldUnit * Easing.At(Ease.OutQuad, time / 0.5f));
            }
        }
        // This also clears flames that finish loading after the rage is over.
        if (Now >= rageEnd)
            EndRage();
    }

    void LoadDieEff(NylUnit fish, long gold)
    {
        int id = fish.MonsterBasisData?.DieEffect ?? 0;
        // Ends the last show of this kind without waiting for the load. An id of 0 finds nothing
        // to end.
        EndDieEff(id);
        if (id >= 1)
            this.Load(id, (id, gold), static (gun, effect, death) => gun.ShowDieEff(death.id, effect, death.gold));
    }

    void ShowDieEff(int id, Transform effect, long gold)
    {
        // Needed again here: two fish of one kind may die before either effect has loaded, and the
        // second to arrive must replace the first.
        EndDieEff(id);
        var shown = effDic[id] = effect.Object.GetComponent<NylEffectPoolController>()!;
        shown.SetCullingMode(AnimatorCulling.AlwaysAnimate);
        var middle = FishingShooting.Transform.Position;
        // The player's show stands in the middle of the pond. For another's gun 4 units from the
        // middle, it stands 2.2 units towards that gun.
        Stage.Position = Oneself ? middle : Vector3.Lerp(middle, BatteryNode.Position, OthersShare);
        Stage.LocalScale = new Vector3(CanvasFit.UnitsPerWorldUnit * (Oneself ? 1 : OthersShare));
        effect.SetParent(Stage, keepWorldPose: false);
        effect.LocalPosition = Vector3.Zero;
        // The place aside is settled before ShowEff starts the show.
        if (effect.Object.GetComponent<FishDieShow>() is { IsLong: true } show)
            MakeRoom(id, show);
        if (effect.Object.GetComponent<IFishDieEff>() is { } death)
            death.ShowEff(Money.Shown(gold), BatteryNode.Position, () => EndDieEff(id), toward);
        else if (effect.Object.GetComponent<NylRecyclePool>() != null)
            // A plain effect goes back by itself.
            effDic.Remove(id);
        else
        {
            Log.Error($"Effect {id} is no special death: the root of its template needs a {nameof(FishDieShow)}");
            EndDieEff(id);
        }
    }

    /// <summary>The shows before it leave the middle at once, and it gets a place of its own by the gun.</summary>
    void MakeRoom(int id, FishDieShow show)
    {
        foreach (var other in effDic.Values)
            other.OrNone()?.Object.GetComponent<FishDieShow>()?.StepAside();
        // With all three places taken IndexOf gives -1, so the newcomer shares the first place and
        // its id replaces the one there.
        int place = Math.Max(0, Array.IndexOf(asideIds, 0));
        asideIds[place] = id;
        // A near gun left of the middle turns (2.7, 2.3) into (-2.7, 2.3); a far one on the right
        // gets (2.7, -2.3).
        var way = asides[place] * new Vector2(BatteryPoint.X < FishingShooting.Transform.Position.X ? -1 : 1, toward);
        show.Aside = (new Vector3(BatteryPoint + way, 0), Oneself ? AsideSize : OthersAsideSize);
    }

    void EndDieEff(int id)
    {
        // Frees the place by the gun even if no show is found. Once the id is out of effDic, a
        // further call for it does nothing.
        asideIds.AsSpan().Replace(id, 0);
        if (!effDic.Remove(id, out var shown) || !shown.Exists())
            return;
        // Left to run on, its show would end the next one of its kind.
        shown.Object.GetComponent<FishDieShow>()?.Stop();
        new PooledEffect(id, shown.Transform).Return();
    }

    void OnFishingSkill(object?[] args)
    {
        if (args[1] is not NylSkillEmpty skill)
            return;
        LoadSkillEff(skill);
        // Every taken seat hears this event. Only the player's own adds the buff, or each fish
        // would get it once per seat.
        if (!Oneself || Convert.ToInt32(args[0]) != (int)ZqSkillBtnType.ControlTarget)
            return;
        foreach (var (fish, _) in FishAgentMap)
        {
            if (fish.IsAlive)
                fish.GetCustomComponent<NylBuffMgr>()?.AddBuff(skill.DeployBasis.Buff, Own);
        }
    }

    void LoadSkillEff(NylSkillEmpty skill)
    {
        if (skill.Own != Own)
            return;
        if (skill.Deploy.SlotType == ZqSkillSlotType.JJCSkillTWO)
        {
            // Duration is in milliseconds, so 15000 gives 15 seconds. A second cast during a rage
            // moves the end, and its flames replace the old ones when they load.
            rageEnd = Now + skill.Deploy.Duration / 1000.0;
            this.Load(Rage, 0, static (gun, flames, _) =>
            {
                gun.EndRage();
                gun.rageEff = new PooledEffect(Rage, flames);
                flames.Place(gun.BatteryNode, gun.BatteryPoint);
                flames.LocalRotation = Quaternion.Identity;
                flames.SetAsFirst();
            });
        }
        // JJCSkillTWO gets this effect as well as the flames; slots not named here show nothing.
        int id = skill.Deploy.SlotType switch
        {
            ZqSkillSlotType.JJCSkillone => 9009016,
            ZqSkillSlotType.JJCSkillTWO => 9007016,
            ZqSkillSlotType.JJCSkillSix => 9008016,
            _ => 0,
        };
        if (id > 0)
            this.Load(id, 0, static (gun, effect, _) => effect.Place(gun.Transform, gun.BatteryPoint + new Vector2(0, gun.toward * 2)));
    }

    void EndRage()
    {
        rageEff.Return();
        // Cleared because this runs every frame once the rage is over, and the flames must go back
        // to the pool only once.
        rageEff = default;
    }

    void EndRewards()
    {
        foreach (var flight in flights)
            flight.Effect.Return();
        flights.Clear();
        // The keys are copied, since EndDieEff removes from effDic.
        foreach (int id in effDic.Keys.ToArray())
            EndDieEff(id);
        EndRage();
    }

    /// <summary>
    /// Start already includes the delay, on the clock of Now.
    /// </summary>
    readonly record struct Flight(PooledEffect Effect, Vector2 From, double Start);
}
