/*
 * Keeps five separate arrays of flags for each row; nothing here holds their lengths equal.
 */
namespace Oxnyl.Client;

/// <summary>What may interrupt a skill.</summary>
[Table(4)]
public sealed class Config_Break : ConfigRow<Config_Break>
{
    public int ID;
    public string Des;
    public bool[] NormalBefore, NormalBack, NormalAutoBefore, NormalAutoBack, SkillCentre;
}
