namespace Oxnyl.Server;

/// <summary>The rows of the constants that homes and custom scenes go by. The screens read the same.</summary>
public enum HomeConstant
{
    Price = 360034,
    MostLevel = 361034,
    LevelPrice = 362034,
    LevelNeeds = 363034,
    PiecesALevel = 364034,
    HousePrice = 365034,
    HalidomPrice = 366034,
    HalidomMostLevel = 367034,
    Fertiliser = 368034,
    FertiliserTime = 369034,
    Crystal = 370034,
    TitleDeed = 371034,
    ScenePrice = 372034,
    SceneSpace = 373034,
    EntryPrice = 374034,
    Entries = 375034,
    Chips = 376034,
    GoldAChip = 377034,
    DrawPrice = 378034,
    RaceSeconds = 379034,
}
