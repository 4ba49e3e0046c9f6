using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The fishing tables: who may come, where he sits, and what all are told of a seat.</summary>
public sealed class FishingRooms : Feature
{
    readonly Dictionary<Room, FishingTable> _tables = [];

    public FishingRooms(GameWorld world)
        : base(world)
    {
        Rooms.Planning += Plan;
        Rooms.Opened += Open;
        Rooms.Arriving += Arrive;
        Rooms.Describing += Describe;
        Rooms.Entered += Show;
        Rooms.Leaving += player => Stand(player.Role!);
        Rooms.Closed += Close;
        World.Ticked += Tick;
    }

    /// <summary>A role has got its seat; nobody has been told yet.</summary>
    public event Action<Seat>? Seated;

    /// <summary>A role is about to give up its seat.</summary>
    public event Action<Seat>? Standing;

    /// <summary>Features add what is theirs to the state of a seat.</summary>
    public event Action<Seat, CC_GambleDataSync>? DescribingSeat;

    public IReadOnlyCollection<FishingTable> All => _tables.Values;

    public static bool IsTable(Room room) => room.Scene is { IsTable: true };

    /// <summary>The seat of one who asks from a table.</summary>
    public static Seat SeatOf(Call call) => call.Role.Of<Angler>().Seat!;

    /// <summary>None for a room of another kind, or one that has closed.</summary>
    public FishingTable? TableOf(Room room) => _tables.GetValueOrDefault(room);

    public Seat Sit(Role role, FishingTable table, int number)
    {
        var seat = table.Seats[number] = role.Of<Angler>().Seat = new Seat(table, number, role);
        Seated?.Invoke(seat);
        return seat;
    }

    public void Stand(Role role)
    {
        if (role.Find<Angler>()?.Seat is not { } seat)
            return;
        Standing?.Invoke(seat);
        seat.Table.Seats[seat.Number] = seat.Angler.Seat = null;
        if (role.IsInhabitant)
            seat.Table.Room.RemoveGuest(role);
    }

    public CC_GambleDataSync State(Seat seat)
    {
        var state = new CC_GambleDataSync
        {
            Multiple = seat.Bet,
            Cannon = seat.Stake,
            GunId = seat.Angler.Gun!.UID,
            GambleGold = seat.Role.Gold,
            GambleGem = seat.Role.Gems,
            Coupon = seat.Role[ZqCurrencyType.GambleEnvelope],
            GoldConsume = seat.Angler.Energy,
        };
        DescribingSeat?.Invoke(seat, state);
        return state;
    }

    /// <summary>Tells all at the table how things stand at a seat.</summary>
    public void Tell(Seat seat, CC_GambleDataSync? state = null) =>
        seat.Table.Room.PushTo(seat.Role.Guid, MsgId.CcGambleDataSync, state ?? State(seat));

    /// <summary>The scene decides which rules hold: nobody gets into a dear room under the name of a cheap one.</summary>
    void Plan(Journey journey)
    {
        if (journey.Scene is not { IsTable: true })
            return;
        var rules = Tables.Rows<Config_CopyType>().Where(row => row.SceneID == journey.SceneId).MaxBy(row => row.UID == journey.CopyId);
        if (rules == null)
        {
            journey.Refusal ??= GameError.NoSuchScene;
            return;
        }
        journey.CopyId = rules.UID;
        if (journey.Role.Level < rules.EnterLevel)
            journey.Refusal ??= FishingError.LevelTooLow;
        else if (journey.Role.Gold < rules.EnterGold)
            journey.Refusal ??= GameError.TooPoorForRoom;
    }

    void Open(Room room)
    {
        if (!IsTable(room))
            return;
        var rules = Tables.Row<Config_CopyType>(room.CopyId)!;
        int[] bets = [.. Tables.Rows<Config_Multiple>().Where(row => row.ID == rules.UID).Select(row => row.Multiple)];
        var table = _tables[room] = new FishingTable(room, rules, bets, new Pond(room, rules, World));
        room.Capacity = Math.Min(room.Capacity, table.Seats.Length);
    }

    void Arrive(Player player)
    {
        if (!_tables.TryGetValue(player.Room!, out var table))
            return;
        int number = Array.IndexOf(table.Seats, null);
        if (number < 0)
        {
            var guest = table.Taken.First(seat => seat.Role.IsInhabitant);
            Stand(guest.Role);
            number = guest.Number;
        }
        Sit(player.Role!, table, number);
    }

    static void Describe(Role role, Room room, PbPlayerInfo info)
    {
        if (role.Find<Angler>() is { Seat: { } seat, Gun: { } gun } && seat.Table.Room == room)
            (info.Seat, info.GunId) = (seat.Number, gun.UID);
    }

    /// <summary>The states of the seats come along: no record of a player has his gold, his bet and his mission.</summary>
    void Show(Player player)
    {
        if (player.Role!.Find<Angler>()?.Seat is not { } own)
            return;
        own.Table.Pond.Show(player);
        Tell(own);
        foreach (var seat in own.Table.Taken.Where(seat => seat != own))
            player.PushTo(seat.Role.Guid, MsgId.CcGambleDataSync, State(seat));
    }

    void Close(Room room)
    {
        if (!_tables.Remove(room, out var table))
            return;
        foreach (var seat in table.Taken)
            Stand(seat.Role);
    }

    void Tick(TimeSpan time)
    {
        foreach (var table in _tables.Values)
            table.Pond.Tick((float)time.TotalSeconds);
    }
}
