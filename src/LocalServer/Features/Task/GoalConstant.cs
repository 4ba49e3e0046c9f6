namespace Oxnyl.Server;

/// <summary>The rows of the constants that tune goals and rewards.</summary>
enum GoalConstant
{
    TrialCatches = 300034,
    TrialGold = 301034,
    PhoneReward = 302034,
    IdentityReward = 303034,
    IntroducerReward = 304034,
    NewbieReward = 305034,
    PoolADay = 306034,
    PoolPerMille = 307034,
    ChampionTitle = 308034,
}
