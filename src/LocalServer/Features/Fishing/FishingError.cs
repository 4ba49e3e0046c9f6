/*
 * Numbers the refusals of the fishing features, from 301 up to 304.
 */
namespace Oxnyl.Server;

public enum FishingError
{
    LevelTooLow = 301,
    BetOutOfRange,
    BetNeedsVip,
    NoSuchGun,
}
