using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Tells a player when his gold, that in the safe and in his orders included, has run out, and when he has some again.</summary>
public sealed class Bankruptcy : Feature
{
    public Bankruptcy(GameWorld world)
        : base(world)
    {
        Roles.LoggedIn += role => role.Of<State>().IsBankrupt = IsBankrupt(role);
        World.Ticked += _ => Look();
    }

    public bool IsBankrupt(Role role) => Tables.Rows<Config_SystemGivingReward>() is [var help, ..]
        && role.Gold + role.Of<Safe>().Gold + World.Feature<Employment>().Unspent(role) < help.GoldBelowNum;

    void Look()
    {
        foreach (var role in Roles.Playing)
        {
            if (role.Of<State>() is var state && state.IsBankrupt != (state.IsBankrupt = IsBankrupt(role)))
                role.Tell(MsgId.BcNotifyBankruptcy, new BC_NotifyBankruptcy { Bankruptcy = state.IsBankrupt });
        }
    }

    sealed class State
    {
        public bool IsBankrupt { get; set; }
    }
}
