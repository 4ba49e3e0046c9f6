/*
 * Looks up a typed code, without regard to case or outer spaces, and pays its reward through the
 * welfare feature. The callback given to Pay notes the code in the role's Redeemed set, which
 * refuses it the next time.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Each code pays once to each role.</summary>
public sealed class GiftCodes : Feature
{
    public GiftCodes(GameWorld world)
        : base(world) => Base.On<CB_WelfareCdKeyReq>(MsgId.CbWelfareCdKey,
            (call, request) => call.Reply(new BC_WelfareCdKeyResp { Ret = Redeem(call.Role, request.CdKey.Trim()).Ret() }));

    Enum? Redeem(Role role, string typed)
    {
        // Without a match this yields the default pair, whose key is null. The known spelling is
        // what gets stored, so "abc" and "ABC" count as the same code.
        var (code, reward) = World.Options.GiftCodes.FirstOrDefault(known => known.Key.Equals(typed, StringComparison.OrdinalIgnoreCase));
        return code == null ? GoalError.WrongGiftCode
            : role.Of<Redeemed>().Contains(code) ? GoalError.UsedGiftCode
            : World.Feature<WelfareFeature>().Pay(role, ZqWelfareType.CdKey, Tables.Reward(reward), () => role.Of<Redeemed>().Add(code));
    }

    sealed class Redeemed : HashSet<string>;
}
