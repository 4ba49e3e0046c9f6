/*
 * Keeps the arena figures, runes and daily tasks of the player as plain state that others fill.
 * Each Set method replaces a whole collection, so it needs the full list and not just the changes.
 * The collections are cleared and refilled in place, so a reference taken from a property shows
 * later updates. The rune attribute entries come from a pool and are owned by this object until
 * the next SetActiveRunes.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The player's record in the arena: the base server counts his fights, the cell server keeps his runes and tasks.</summary>
public sealed class PersonalArenaInfo
{
    readonly Dictionary<int, int> m_ActiveRunes = [], m_RuneBag = [];
    readonly Dictionary<int, ArenaTaskInfo> m_DailyTasks = [];
    readonly List<EquipAttribute> m_TotalRuneEntrys = [];
    int m_HonourPoint, m_TotalFightCount, m_TotalKillCount, m_MostKillCount, m_TotalTop3Count, m_TotalWinCount;
    float m_AvgKillCount;

    public int HonourPoint { get => m_HonourPoint; set => m_HonourPoint = value; }

    public int TotalFightCount { get => m_TotalFightCount; set => m_TotalFightCount = value; }

    public int TotalKillCount { get => m_TotalKillCount; set => m_TotalKillCount = value; }

    public float AvgKillCount { get => m_AvgKillCount; set => m_AvgKillCount = value; }

    public int MostKillCount { get => m_MostKillCount; set => m_MostKillCount = value; }

    public int TotalTop3Count { get => m_TotalTop3Count; set => m_TotalTop3Count = value; }

    public int TotalWinCount { get => m_TotalWinCount; set => m_TotalWinCount = value; }

    /// <summary>The rune in each slot.</summary>
    public Dictionary<int, int> ActiveRunes => m_ActiveRunes;

    /// <summary>How many he has of each rune.</summary>
    public Dictionary<int, int> RuneBag => m_RuneBag;

    /// <summary>By their slots.</summary>
    public Dictionary<int, ArenaTaskInfo> DailyTasks => m_DailyTasks;

    /// <summary>What the runes in the slots give together.</summary>
    public List<EquipAttribute> TotalRuneEntrys => m_TotalRuneEntrys;

    /// <summary>
    /// Runs the setters with empty lists, so the pooled attribute entries are given back as in a
    /// normal update.
    /// </summary>
    public void Reset()
    {
        // The float field has to stand leftmost: the int 0 widens to it, but a float would not
        // convert back to the int fields.
        m_AvgKillCount = m_HonourPoint = m_TotalFightCount = m_TotalKillCount = m_MostKillCount = m_TotalTop3Count = m_TotalWinCount = 0;
        SetActiveRunes([], []);
        SetRuneBag([]);
        SetTasks([]);
    }

    internal void SetActiveRunes(IEnumerable<PbActiveArenaUnit> runes, IEnumerable<PbEquipAttribute> entries)
    {
        m_ActiveRunes.Clear();
        // The last record for a slot wins: slot 1 with rune 10 and then slot 1 with rune 12 leaves
        // 12.
        foreach (var rune in runes)
            m_ActiveRunes[rune.SlotId] = rune.RuneId;
        // Entries go back to the pool before the list is cleared, since afterwards nothing here
        // would still refer to them.
        m_TotalRuneEntrys.ForEach(entry => entry?.Free());
        m_TotalRuneEntrys.Clear();
        m_TotalRuneEntrys.AddRange(entries.Select(EquipAttribute.ConvertFromPb));
        // Overwrites the index that ConvertFromPb has copied from the record, so entries in this
        // list have index 0.
        m_TotalRuneEntrys.ForEach(entry => entry.AttrIndex = 0);
    }

    internal void SetRuneBag(IEnumerable<PbRuneItemUnit> runes)
    {
        m_RuneBag.Clear();
        foreach (var rune in runes)
            m_RuneBag[rune.RuneId] = rune.RuneCount;
    }

    internal void SetTasks(IEnumerable<PbArenaTaskInfo> tasks)
    {
        m_DailyTasks.Clear();
        // Builds new task objects on each call; one that a caller has kept is no longer updated.
        foreach (var task in tasks)
            m_DailyTasks[task.TaskSlotId] = new(task.TaskSlotId, task.TaskId) { IsCompleted = task.IsCompleted, HaveGetAward = task.HaveGetAward };
    }
}
