using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The record of all rewards, and the one way to claim them. Times are seconds since 1970; in a state, bit n - 1 stands for day or row n.</summary>
public sealed class WelfareFeature : Feature
{
    public WelfareFeature(GameWorld world)
        : base(world)
    {
        Base.On<CB_GetWelfareDataReq>(MsgId.CbGetWelfareData, (call, _) => Tell(call.Role));
        Base.On<CB_GetWelfareRewardReq>(MsgId.CbGetWelfareReward, Claim);
        // Nothing else tells a client that the server's day has ended. After the tick's other listeners, which begin the new one.
        World.DayChanged += () => Clock.After(TimeSpan.Zero, () =>
        {
            foreach (var role in Roles.Playing)
                Tell(role);
        });
    }

    /// <summary>Each kind of reward fills its part of the record.</summary>
    public event Action<Role, PbWelfareData>? Describing;

    /// <summary>Each kind's answer to a claim with an index: why not, or none when it has paid.</summary>
    public Dictionary<ZqWelfareType, Func<Role, int, Enum?>> Claims { get; } = [];

    void Tell(Role role)
    {
        var data = new PbWelfareData { RoleGuid = role.Guid, ManleyDataEx = new(), MonthlyCardData = new() };
        Describing?.Invoke(role, data);
        role.Tell(MsgId.CbGetWelfareData, new BC_GetWelfareDataResp { WelfareData = data });
    }

    /// <summary>Gives a reward and shows it. Only what has been given is marked, so a full bag loses nothing.</summary>
    public Enum? Pay(Role role, ZqWelfareType kind, IReadOnlyList<Goods> goods, Action mark, Goods? price = null)
    {
        if (Belongings.Exchange(role, price is { } taken ? [taken] : [], goods) is { } refusal)
            return refusal;
        mark();
        role.Tell(MsgId.CbGetWelfareReward, new BC_GetWelfareRewardResp
        {
            Type = kind,
            Items = { goods.Select(thing => new PbWelfareRewardItem { ItemId = thing.ItemId, ItemNum = (int)thing.Count }) },
        });
        return null;
    }

    internal static int Bit(int number) => 1 << (number - 1);

    /// <summary>The reply has no place for a refusal: the common error tells it.</summary>
    void Claim(Call call, CB_GetWelfareRewardReq request) =>
        call.ShowIfRefused(Claims.TryGetValue(request.Type, out var claim) ? claim(call.Role, request.Index) : GameError.NotThere);
}
