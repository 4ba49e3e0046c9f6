namespace Oxnyl.Server;

/// <summary>The rows of the constants that markets, shop and safe go by. The screens read the same.</summary>
public enum TradeConstant
{
    FirstStalls = 240034,
    MostStalls = 241034,
    StallPrice = 242034,
    MostSaleHours = 243034,
    ShowMinutes = 244034,
    JobTargets = 245034,
    MostCatches = 246034,
    MostWage = 247034,
    JobHours = 248034,
    CoralItem = 249034,
    CoralPrice = 250034,
    TrialPrivilege = 251034,
    ShortestPassword = 252034,
}
