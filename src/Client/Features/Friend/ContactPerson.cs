/*
 * Holds what is shown of one player in a talk; ContactTalk draws it from ContactPersonPool, fills
 * it from a record and resets it before giving it back.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A member of a talk.</summary>
public sealed class ContactPerson
{
    public long m_Guid;
    public string m_NickName = "";
    public int m_HeroId;
    public int m_Level;

    /// <summary>No server sends it.</summary>
    public int m_FriendlyDegree;

    public bool m_IsOnline;

    public long Guid { get => m_Guid; set => m_Guid = value; }

    public string NickName { get => m_NickName; set => m_NickName = value; }

    public int HeroId { get => m_HeroId; set => m_HeroId = value; }

    public int Level { get => m_Level; set => m_Level = value; }

    public bool IsOnline { get => m_IsOnline; set => m_IsOnline = value; }

    /// <summary>
    /// A null record leaves the fields as they were.
    /// </summary>
    public void ConvertFromPb(PbContactPerson? record)
    {
        if (record != null)
            (Guid, NickName, HeroId, Level, IsOnline) = (record.Guid, record.Nick, record.HeroId, record.Level, record.IsOnline);
    }

    /// <summary>
    /// Clears m_FriendlyDegree too, which ConvertFromPb does not overwrite on reuse.
    /// </summary>
    public void Reset() => (Guid, NickName, HeroId, Level, m_FriendlyDegree, IsOnline) = (0, "", 0, 0, 0, false);
}
