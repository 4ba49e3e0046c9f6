using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A treasure of a home. The one that is equipped adds charm, and its skills count.</summary>
public sealed class Halidom(long guid, Config_Furniture row)
{
    const int WelcomeCharm = 25;

    public long Guid { get; } = guid;

    public Config_Furniture Row { get; } = row;

    public int Level { get; set; } = 1;

    public List<HalidomSkill> Skills { get; } = [];

    public bool IsEquipped { get; set; }

    public int Charm => Row.Prosperity * Level + (Skills.Contains(HalidomSkill.WarmWelcome) ? WelcomeCharm : 0);

    public PbHalidomInfo Record() =>
        new() { HalidomGuid = Guid, FurnitureId = Row.UID, ImproveLevel = Level, SkillList = { Skills.Cast<int>() }, OnEquip = IsEquipped };
}

public enum HalidomSkill
{
    /// <summary>Plants need a quarter less time.</summary>
    GreenThumb = 1,

    /// <summary>A harvest brings one more.</summary>
    RichHarvest,
    WarmWelcome,
}
