/*
 * Leads an adventure from its first trigger to the result. Begin picks the scene's trigger records
 * and derives the waves; after that, clients' reports go through Trigger, which fires what is due
 * and brings the monsters. Count follows their deaths, moves on to the next wave and, after the
 * last, raises Won and gives the rewards. End then waits for the loot to be shared out and sends
 * the result. Each room has one Progress for all its heroes, while _reports holds the waiting
 * reports of all battles.
 */
using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>
/// The way through an adventure. Its triggers are those whose ids begin like its scene's; each one that brings monsters is a wave, and they come in the
/// order of their ids. When the last is over and the dice have fallen, it is won.
/// </summary>
public sealed class Adventures : Feature
{
    /// <summary>
    /// The pause between the victory and the first try at ending, and between further tries.
    /// </summary>
    static readonly TimeSpan _lastLook = TimeSpan.FromSeconds(3);

    /// <summary>A client reports a trigger only once, so one that is early, or ahead of its player's steps, waits for its moment.</summary>
    readonly List<(Hero Hero, CellTriggerOffReq Request)> _reports = [];

    public Adventures(GameWorld world)
        : base(world)
    {
        var battles = world.Feature<Battles>();
        battles.Begun += Begin;
        battles.Entered += Show;
        battles.On<CellTriggerOffReq>(MsgId.CcTriggerOff, Report);
        // A waiting report is checked against its hero's place and battle, so it goes when he
        // does.
        battles.Left += hero => _reports.RemoveAll(report => report.Hero == hero);
        // The condition does the work: Trigger fires what is due, and its true takes the report
        // off the list.
        World.Ticked += _ => _reports.RemoveAll(report => Trigger(report.Hero, report.Request));
        // The number of waves cleared is also the index of the wave that is due, counted from
        // zero.
        battles.On<NoneReq>(MsgId.CcBattleWaveSync, (hero, _) =>
            hero.Role.Push(MsgId.CcBattleWaveSync, new CC_BattleWaveSync { WaveIndex = hero.Battle.Room.Of<Progress>().Cleared }));
    }

    /// <summary>A battle has been won, in so much time.</summary>
    public event Action<Battle, TimeSpan>? Won;

    public static bool IsAdventure(Battle battle) => battle.Room.Scene!.SceneType is ZqSceneType.BattleScene or ZqSceneType.EnvelopeBattleScene;

    static void Show(Hero hero)
    {
        if (!IsAdventure(hero.Battle))
            return;
        hero.Role.Push(MsgId.CcOffTriggersSync, new CC_OffTiggersSync { TriggerIds = { hero.Battle.Room.Of<Progress>().Fired } });
    }

    void Begin(Battle battle)
    {
        if (!IsAdventure(battle))
            return;
        var progress = battle.Room.Of<Progress>();
        progress.Start = Clock.Now;
        // Whole division leaves the leading digits: trigger 12045 and scene 12003 both give 12.
        progress.Records = [.. Tables.TriggerActions.Where(record => record.DataIndex / 1000 == battle.Room.SceneId / 1000)];
        // This has to come before the waves are listed, or a trigger with nothing but unknown
        // monsters would be a wave that the later ones wait for. The copy allows removal inside
        // the loop.
        foreach (var spawn in progress.Records.OfType<ZqCreateMonsterTrigger>().Where(spawn => Tables.Row<Config_MonsterBasis>(spawn.MonsterId) == null).ToList())
        {
            World.Options.Log($"trigger {spawn.DataIndex} goes without the unknown monster {spawn.MonsterId}");
            progress.Records.Remove(spawn);
        }
        // Several records can share one id; together they are one wave.
        progress.Waves = [.. progress.Records.OfType<ZqCreateMonsterTrigger>().Select(record => record.DataIndex).Distinct().Order()];
        battle.Fallen += (fallen, killer) => Count(battle, fallen, killer);
    }

    void Report(Hero hero, CellTriggerOffReq request)
    {
        // A repeated report of the same hero and trigger is not queued twice.
        if (!Trigger(hero, request) && !_reports.Exists(report => report.Hero == hero && report.Request.TriggerId == request.TriggerId))
            _reports.Add((hero, request));
    }

    /// <returns>False while its moment is still to come.</returns>
    bool Trigger(Hero hero, CellTriggerOffReq request)
    {
        var (battle, progress, id) = (hero.Battle, hero.Battle.Room.Of<Progress>(), request.TriggerId);
        var records = progress.Records.FindAll(record => record.DataIndex == id);
        int wave = progress.Waves.IndexOf(id);
        // Only a timing with a radius above zero asks for nearness; without one, the trigger can
        // fire from anywhere.
        bool isFar = records.OfType<ZqTriggerTiming>().Any(timing =>
            timing.Radius > 0 && Vector2.Distance(hero.Place, Ground.Flat(timing.Point)) > timing.Radius);
        // An unknown or already fired trigger counts as dealt with, so that its report does not
        // wait forever.
        if (records.Count == 0 || progress.Fired.Contains(id))
            return true;
        // A wave is due when as many waves are cleared as come before it; a trigger without
        // monsters waits for all of them. With three waves, the second fires at Cleared 1 and a
        // trigger without monsters at 3.
        if (isFar || (wave < 0 ? progress.Waves.Count : wave) != progress.Cleared)
            return false;
        // Marked at once, so that the same report from another hero does not bring the wave again.
        progress.Fired.Add(id);
        battle.Room.Push(MsgId.CcTriggerOff, new OnTriggerOffPsh { EntityId = hero.Guid, SpaceId = request.SpaceId, TriggerId = id });
        foreach (var spawn in records.OfType<ZqCreateMonsterTrigger>())
        {
            // Counted now and not when they appear; otherwise a wave would be over once its early
            // monsters had fallen, with delayed ones still to come.
            progress.Left += spawn.MonsetrCount;
            if (spawn.AdvanceNotice > 0)
            {
                var place = Ground.InSpace(Ground.Flat(spawn.Point));
                battle.Room.Push(MsgId.CcWillCreateMonsterNotify,
                    new CC_WillCreateMonsterNotify { MonsterUid = spawn.MonsterId, MsAfter = spawn.AdvanceNotice, Position = place });
            }
            Clock.After(TimeSpan.FromSeconds(spawn.Delay), () => Spawn(battle, spawn));
        }
        return true;

        static void Spawn(Battle battle, ZqCreateMonsterTrigger spawn)
        {
            for (int i = 0; i < spawn.MonsetrCount; i++)
            {
                var foe = battle.Add(spawn.MonsterId, Ground.Flat(spawn.Point), spawn.Rotate.Y, spawn.DataIndex, spawn.SerialNumber - 1);
                if (foe.Row.TalkId > 0)
                    battle.World.Clock.After(TimeSpan.FromSeconds(0.8), () => foe.Behave(BhvID.BhvStartTalk, new BhvArg_StartTalk { TalkId = foe.Row.TalkId }));
            }
        }
    }

    void Count(Battle battle, ICombatant fallen, ICombatant killer)
    {
        if (fallen is not Foe foe)
            return;
        if (killer is Hero hero)
            World.Report(hero.Role, new Deed(DeedKind.Kill, 1, foe.Row.UID));
        var progress = battle.Room.Of<Progress>();
        // Monsters added without a trigger have the id 0 and belong to no wave. The test comes
        // first, so their deaths leave the count alone.
        if (foe.Info.TriggerId < 1 || --progress.Left > 0)
            return;
        // Raising Cleared makes the next wave due, and a report that waits for it can fire at the
        // next tick.
        if (++progress.Cleared < progress.Waves.Count)
            return;
        // Nobody comes for the reward alone.
        battle.Room.Capacity = 0;
        // Taken before the wait for the loot, so that records and result show the same time, that
        // of the fight.
        var time = Clock.Now - progress.Start;
        Won?.Invoke(battle, time);
        foreach (var winner in battle.Heroes)
        {
            World.Feature<Loot>().Give(winner, Tables.Award(battle.Room.SceneId));
            World.Report(winner.Role, new Deed(DeedKind.Finish, 1, battle.Room.SceneId));
        }
        Clock.After(_lastLook, () => End(battle, time));
    }

    /// <summary>
    /// Tries again after each pause until ShareOut returns true, and keeps the time measured at the
    /// victory.
    /// </summary>
    void End(Battle battle, TimeSpan time)
    {
        if (!World.Feature<Loot>().ShareOut(battle))
        {
            Clock.After(_lastLook, () => End(battle, time));
            return;
        }
        var result = new CB_RoomBattleEndResultSync { SceneId = battle.Room.SceneId, Duration = (int)time.TotalSeconds, BattleResult = (int)ZqBattleResult.Win };
        // Tells gold from other goods below. Gold is summed apart, and lots of one item are
        // joined: 3 and 2 of the same are listed as 5.
        int gold = Gold(1).ItemId;
        result.TeamMates.AddRange(battle.Heroes.Select(hero => new PbBattleEndTeamMate
        {
            Guid = hero.Guid,
            Nick = hero.Role.Name,
            HeroId = hero.Role.RoleType,
            Level = hero.Role.Level,
            GoldIncome = hero.Won.Where(goods => goods.ItemId == gold).Sum(goods => goods.Count),
            ItemIncome =
            {
                hero.Won.Where(goods => goods.ItemId != gold).GroupBy(goods => goods.ItemId)
                    .Select(same => new PbSimlpeItemInfo { ItemId = same.Key, ItemCount = (int)same.Sum(goods => goods.Count) }),
            },
        }));
        battle.Heroes.ForEach(hero => hero.Role.Tell(MsgId.CbRoomBattleEndResultSync, result));
    }

    /// <summary>
    /// The state of one room's adventure. Begin fills Start, Records and Waves; Trigger and Count
    /// change the rest as the fight goes on.
    /// </summary>
    sealed class Progress
    {
        public DateTimeOffset Start { get; set; }

        public List<ZqTriggerDataBase> Records { get; set; } = [];

        public List<int> Waves { get; set; } = [];

        public HashSet<int> Fired { get; } = [];

        public int Cleared { get; set; }

        /// <summary>Monsters of the present wave that live or are still to come.</summary>
        public int Left { get; set; }
    }
}
