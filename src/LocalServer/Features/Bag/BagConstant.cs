using Oxnyl.Client;

namespace Oxnyl.Server;

/// <summary>The rows of the constants that bags and equipment go by. The screens read the same.</summary>
public enum BagConstant
{
    LargestSize = ZqConstantType.BagMaxCapacity,
    FirstSize = 220034,
    Step = 221034,
    StepPrice = 222034,
    MostStrength = 223034,
    StrengthenItem = 224034,
    RefineItem = 225034,
    StonesToMerge = 226034,
    PresentsADay = 227034,
    MostSockets = 228034,
    FirstGift = 229034,
}
