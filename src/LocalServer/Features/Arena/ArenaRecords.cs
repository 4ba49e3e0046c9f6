/*
 * Keeps each role's arena standing in two objects: a Record with counts, bag and worn runes, and a
 * Day with what the daily tasks measure. Count, GiveRune and Strengthen are open to other
 * features, while the constructor ties the client's requests to the private handlers. Equip, Sell
 * and Award check first and change the state only when nothing speaks against it. What the client
 * sees of runes and tasks is built by Describe, from which Equip and Award also take the parts
 * they send.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What a role keeps from the arena: his counts, his runes, which strengthen him in matches, and the day's tasks.</summary>
public sealed class ArenaRecords : Feature
{
    /// <summary>
    /// Slots are numbered from 1 to this.
    /// </summary>
    const int Slots = 3;

    /// <summary>Names and prices are those of their rows in the item table.</summary>
    static readonly Dictionary<int, GearBonus> _runes = new()
    {
        [281001] = new(GearAttribute.Life, 15),
        [282001] = new(GearAttribute.Attack, 12),
        [283001] = new(GearAttribute.Defence, 25),
    };

    /// <summary>By their slots, from 1. A task's id is its row among the drops, which has its text and its award.</summary>
    static readonly (int Id, Func<Day, bool> IsDone)[] _tasks =
        [(286001, day => day.Fights >= 1), (287001, day => day.Kills >= 3), (288001, day => day.Wins >= 1)];

    public ArenaRecords(GameWorld world)
        : base(world)
    {
        Cell.On<CC_GetCPersonalArenaInfoReq>(MsgId.CcGetCpersonalArenaInfo, (call, _) => call.Reply(Describe(call.Role)));
        // The counts are kept as the very message that is replied, so what Count changes shows at
        // the next request.
        Base.On<CB_GetBPersonalArenaInfoReq>(MsgId.CbGetBpersonalArenaInfo, (call, _) => call.Reply(call.Role.Of<Record>().Counts));
        Cell.On<CC_EquipArenaRuneReq>(MsgId.CcEquipArenaRuneReq, Equip);
        Cell.On<CC_SellArenaRuneReq>(MsgId.CcSellArenaRune, Sell);
        Cell.On<CC_GetArenaTaskAwardReq>(MsgId.CcGetArenaTaskAward, Award);
        // The same level that Describe reports.
        Rooms.Describing += (_, _, info) => info.ArenaLv = 1;
    }

    /// <summary>
    /// Enters one finished match, with rank counted from 1. Honour is 5 for a kill, and 30, 20 or
    /// 10 for the first three ranks: a winner with 4 kills gets 20 + 30 = 50.
    /// </summary>
    public void Count(Role role, int rank, int kills)
    {
        var (counts, day) = (role.Of<Record>().Counts, Today<Day>(role));
        counts.HonourPoint += kills * 5 + Math.Max(0, 4 - rank) * 10;
        // Both totals are raised inside the division, kills first, so the average includes this
        // match and never divides by zero: 7 kills in 2 fights and now 5 more give 12 / 3 = 4.
        counts.AvgKillCount = (float)(counts.TotalKillCount += kills) / ++counts.TotalFightCount;
        counts.MostKillCount = Math.Max(counts.MostKillCount, kills);
        counts.TotalTop3Count += rank <= 3 ? 1 : 0;
        counts.TotalWinCount += rank == 1 ? 1 : 0;
        (day.Fights, day.Kills, day.Wins) = (day.Fights + 1, day.Kills + kills, day.Wins + (rank == 1 ? 1 : 0));
    }

    /// <returns>Which one chance has chosen.</returns>
    public int GiveRune(Role role)
    {
        int rune = _runes.Keys.ElementAt(World.Chance.Next(_runes.Count));
        // It goes into the bag, and strengthens nobody until Equip puts it into a slot.
        role.Of<Record>().Change(rune, 1);
        return rune;
    }

    public void Strengthen(Hero hero)
    {
        // Only runes from the table above ever enter a bag, and only those in a bag are worn, so
        // the lookup finds each. The same rune in two slots counts twice.
        EquipmentFeature.Add(hero.Attributes, hero.Role.Of<Record>().Worn.Values.Select(rune => _runes[rune]), 1);
        // Filled up last, so that it follows the maximum as it stands with the runes.
        hero.Attributes.Hp = hero.Attributes.MaxHp;
    }

    CC_GetCPersonalArenaInfoResp Describe(Role role)
    {
        var (record, day) = (role.Of<Record>(), Today<Day>(role));
        // Equal runes are merged into one entry: two of 282001 show as 24 points. Tasks get their
        // slot from their place in the list, and the same number marks them as collected.
        return new CC_GetCPersonalArenaInfoResp
        {
            ArenaLevel = 1,
            ActiveRunes = { record.Worn.Select(worn => new PbActiveArenaUnit { SlotId = worn.Key, RuneId = worn.Value }) },
            RuneEntrys =
            {
                record.Worn.Values.CountBy(rune => rune)
                    .Select(same => (_runes[same.Key] with { Points = _runes[same.Key].Points * same.Value }).Record(default)),
            },
            RuneItems = { record.Bag.Select(held => new PbRuneItemUnit { RuneId = held.Key, RuneCount = held.Value }) },
            DailyTasks =
            {
                _tasks.Select((task, i) =>
                    new PbArenaTaskInfo { TaskSlotId = i + 1, TaskId = task.Id, IsCompleted = task.IsDone(day), HaveGetAward = day.Collected.Contains(i + 1) }),
            },
        };
    }

    /// <summary>What was in the slot goes back to the bag; rune 0 only empties it.</summary>
    void Equip(Call call, CC_EquipArenaRuneReq request)
    {
        var record = call.Role.Of<Record>();
        // The rune must lie in the bag; one that is merely worn in some slot does not count.
        if (request.RuneSlotId is < 1 or > Slots || (request.RuneId != 0 && !record.Bag.ContainsKey(request.RuneId)))
        {
            call.Player.ShowError(BattleError.NoSuchRune);
            return;
        }
        // The old rune returns before the new one is taken, so changing a rune loses none.
        if (record.Worn.Remove(request.RuneSlotId, out int before))
            record.Change(before, 1);
        if (request.RuneId != 0)
            record.Change(record.Worn[request.RuneSlotId] = request.RuneId, -1);
        // The client learns the outcome from these two messages; no reply is sent.
        var all = Describe(call.Role);
        call.Role.Tell(MsgId.CcArenaRuneItemsSync, new CC_ArenaRuneItemsSync { RuneItems = { all.RuneItems } });
        call.Role.Tell(MsgId.CcEquipedArenaRuneSync, new CC_EquipedArenaRuneSync { ActiveRunes = { all.ActiveRunes }, RuneEntrys = { all.RuneEntrys } });
    }

    void Sell(Call call, CC_SellArenaRuneReq request)
    {
        var record = call.Role.Of<Record>();
        // 0 when none is held, otherwise one, or all of them with SellAll.
        int count = Math.Min(record.Bag.GetValueOrDefault(request.RuneId), request.SellAll ? int.MaxValue : 1);
        // The empty case comes first, so a price is looked up only for a rune that is held. The
        // product is a long, since many runes could exceed an int.
        var refusal = count == 0 ? BattleError.NoSuchRune
            : Belongings.Give(call.Role, Gold((long)count * Tables.Row<Config_Props>(request.RuneId)!.SalePrice));
        // The runes leave the bag only once the gold has been accepted.
        if (refusal == null)
            record.Change(request.RuneId, -count);
        call.Reply(new CC_SellArenaRuneResp { Ret = refusal.Ret(), RuneId = request.RuneId, SellAll = request.SellAll });
    }

    void Award(Call call, CC_GetArenaTaskAwardReq request)
    {
        // A slot outside the list yields the default task, with id 0 and no IsDone. The empty
        // award is therefore tested before IsDone is called, which relies on id 0 having no award.
        var (day, task) = (Today<Day>(call.Role), _tasks.ElementAtOrDefault(request.TaskSlotId - 1));
        var award = Tables.Award(task.Id);
        var refusal = award is [] || !task.IsDone(day) ? BattleError.TaskNotDone
            : day.Collected.Contains(request.TaskSlotId) ? GameError.AlreadyCollected : Belongings.Give(call.Role, award);
        if (refusal != null)
        {
            call.Player.ShowError(refusal);
            return;
        }
        // Marked only after the award was given, so that a refused one can be asked for again.
        day.Collected.Add(request.TaskSlotId);
        BagFeature.ShowGains(call.Role, award);
        call.Role.Tell(MsgId.CcArenaDailyTaskSync, new CC_ArenaDailyTaskSync { DailyTasks = { Describe(call.Role).DailyTasks } });
    }

    sealed class Day
    {
        public int Fights { get; set; }

        public int Kills { get; set; }

        public int Wins { get; set; }

        /// <summary>
        /// Slots from 1, not task ids.
        /// </summary>
        public HashSet<int> Collected { get; } = [];
    }

    sealed class Record
    {
        public BC_GetBPersonalArenaInfoResp Counts { get; } = new();

        /// <summary>Everybody begins with one rune.</summary>
        public SortedDictionary<int, int> Bag { get; } = new() { [_runes.Keys.First()] = 1 };

        /// <summary>
        /// Rune ids by slot; an empty slot has no entry.
        /// </summary>
        public SortedDictionary<int, int> Worn { get; } = [];

        /// <summary>
        /// Adds to the bag, or takes from it with a negative count; callers make sure that enough
        /// is there. An entry that reaches 0 is removed, because Equip takes a present key to mean
        /// that a rune is held.
        /// </summary>
        public void Change(int rune, int count)
        {
            if ((Bag[rune] = Bag.GetValueOrDefault(rune) + count) == 0)
                Bag.Remove(rune);
        }
    }
}
