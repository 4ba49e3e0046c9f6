using Google.Protobuf;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>A role of an account, whether its player is here or not. What is sent to one who is away is dropped.</summary>
public sealed class Role(long guid, Account account, string name, int roleType) : Holder
{
    readonly long[] _money = new long[(int)ZqCurrencyType.VipExp + 1];

    public long Guid { get; } = guid;

    public Account Account { get; } = account;

    /// <summary>The client that plays it now.</summary>
    public Player? Player { get; internal set; }

    /// <summary>One of the server's own players, who have no client.</summary>
    public bool IsInhabitant { get; init; }

    public bool IsOnline => IsInhabitant || Player != null;

    public Room? Room => Player?.Room;

    public string Name { get; set; } = name;

    /// <summary>The address of the head picture; empty for the usual one.</summary>
    public string Photo { get; set; } = "";

    public int RoleType { get; set; } = roleType;

    public int Level { get; set; } = 1;

    public int VipLevel { get; set; }

    /// <summary>What he bets with.</summary>
    public long Gold { get => this[ZqCurrencyType.GambleGold]; set => this[ZqCurrencyType.GambleGold] = value; }

    public long Gems { get => this[ZqCurrencyType.GambleGem]; set => this[ZqCurrencyType.GambleGem] = value; }

    public Vector3 Position { get; } = new();

    /// <summary>His position, on the ground.</summary>
    public Vector2 Place
    {
        get => Ground.Flat(Position);
        set => (Position.X, Position.Y, Position.Z) = (value.X, 0, value.Y);
    }

    /// <summary>The heading in degrees.</summary>
    public float Direction { get; set; }

    /// <summary>What the others were told when he began to run; none while he stands.</summary>
    public CharacterRunResp? Run { get; set; }

    public PbAttrInfo Attributes { get; } = new() { MaxHp = 1000, Hp = 1000, MaxMp = 100, Mp = 100, WalkSpd = 2000, RunSpd = 5000, RotateSpd = 720_000 };

    /// <summary>What he has of a currency. Setting it checks nothing and tells nobody; <see cref="Belongings"/> does both.</summary>
    public long this[ZqCurrencyType currency] { get => _money[(int)currency]; set => _money[(int)currency] = value; }

    /// <summary>Sends to the handlers of his client's gate.</summary>
    public void Push(MsgId id, IMessage message) => Player?.Push(id, message);

    /// <summary>Sends to the handlers of his own avatar.</summary>
    public void Tell(MsgId id, IMessage message) => Player?.PushTo(Guid, id, message);

    /// <summary>Sends to his avatar in his own client, and in those of all who are in his room.</summary>
    public void TellRoom(MsgId id, IMessage message)
    {
        Tell(id, message);
        Room?.PushTo(Guid, id, message, except: Player);
    }

    /// <summary>Tells him how much he has of a currency.</summary>
    public void Show(ZqCurrencyType currency) => Tell(MsgId.CcCurrencySync,
        new CC_SyncCurrency { CurrencyType = (int)currency, CurrencyValue = this[currency], CurrencyTotal = this[currency] });

    public PbAccountRoleInfo Summary() => new() { Guid = Guid, Name = Name, RoleType = RoleType, Level = Level };
}
