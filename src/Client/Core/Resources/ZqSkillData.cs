namespace Oxnyl.Client;

/// <summary>When the parts of a skill or an expression begin and how long they last, in milliseconds.</summary>
public record struct ZqSkillData
{
    public int SkillId { get; set; }

    public int FreeDelay { get; set; }

    public int BeforeDelay { get; set; }

    public int Duration { get; set; }

    public int Expression { get; set; }

    public int BeforeInitial { get; set; }

    public int DurationInitial { get; set; }
}
