/*
 * Names the item ids that the bag tests give and ask for, as constants so that they can stand in
 * patterns, as where RandomBagRequests picks an item to use.
 */
namespace Oxnyl.Tests.Bags;

/// <summary>Rows of the item table.</summary>
static class Things
{
    public const int Gold = 1001, Gems = 2001, Pearls = 4001, Popper = 101001, LockCharm = 201001, FrenzyShell = 202001, SmallChest = 203001;
    public const int Cutlass = 220001, Coat = 220002, Waders = 220003, Ring = 220008, Trident = 221001;
    public const int RawOpal = 222001, CutOpal = 222002, RoyalOpal = 222003, RawSoul = 223001;
    public const int Scroll = 225003, Pouch = 226001, CaptainsChest = 226002, Tonic = 226003, Bottle = 227001;
    public const int Crown = 228001, Seahorse = 228004, Coral = 301001, Glass = 302001;
}
