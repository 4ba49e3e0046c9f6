namespace ZqNetWork;

/// <summary>One line of a rank list.</summary>
public sealed class RankRow
{
    public long RoleGuid { get; set; }

    public int HeroId { get; set; }

    public string? NickName { get; set; }

    public int FamilyId { get; set; }

    public string? FamilyName { get; set; }

    /// <summary>What the list is ordered by.</summary>
    public long Value { get; set; }

    public long Rank { get; set; }

    public string? Photo { get; set; }
}
