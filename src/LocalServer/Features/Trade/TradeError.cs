/*
 * Numbers the reasons for a refusal in two runs, from 501 and from 521, so a name inserted midway
 * shifts the rest of its run.
 */
namespace Oxnyl.Server;

public enum TradeError
{
    NotForMarket = 501,
    WrongPrice,
    WrongHours,
    StallFull,
    LargestStall,
    Gone,
    NotOnSaleYet,
    OwnOffer,
    FewerLeft,
    AlreadyFollowed,
    NotFollowed,
    NoSuchTarget = 521,
    OrderExists,
    OrderGone,
    OwnOrder,
    ScoreTooLow,
    CreditTooLow,
    Working,
    WorkerGone,
    WorkerTooDear,
    WorkerUnfit,
}
