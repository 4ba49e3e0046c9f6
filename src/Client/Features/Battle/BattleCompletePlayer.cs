using Q7GameMessage;

namespace ZqNetWork;

/// <summary>One of a team that holds a record.</summary>
public sealed class BattleCompletePlayer
{
    public long Guid { get; set; }

    public string Nick { get; set; } = "";

    public int HeroId { get; set; }

    public int Level { get; set; }

    /// <summary>The dress on each part of the body.</summary>
    public Dictionary<int, int> OnDressFashion { get; } = [];

    public void ConvertFromPb(PbBattleCompletePlayerInfo? record)
    {
        if (record == null)
            return;
        (Guid, Nick, HeroId, Level) = (record.Guid, record.Nick, record.HeroId, record.Level);
        foreach (var dress in record.DressOnroleData)
            OnDressFashion[dress.PartType] = dress.DressId;
    }
}
