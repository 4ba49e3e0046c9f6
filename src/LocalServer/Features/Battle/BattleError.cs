/*
 * Reasons for refusals in battle, numbered without gaps from 701.
 */
namespace Oxnyl.Server;

public enum BattleError
{
    NotFallen = 701,
    TooFar,
    Gone,
    NotMatched,
    AlreadyMatching,
    NoSuchRune,
    TaskNotDone,
    NoChoice,
}
