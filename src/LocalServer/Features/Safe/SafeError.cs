/*
 * Numbers the refusals of the gold safe, from 651 to 657.
 */
namespace Oxnyl.Server;

public enum SafeError
{
    NoPassword = 651,
    Locked,
    WrongPassword,
    TooManyTries,
    UnfitPassword,
    NotEnough,
    NotToSelf,
}
