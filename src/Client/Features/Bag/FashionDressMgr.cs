using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The dresses that a player owns and wears, by <see cref="ZqPartType"/>.</summary>
public sealed class FashionDressMgr
{
    readonly Map<int, int> m_CurOnDressDict = new();
    readonly Map<int, List<FashionDressInfo>> m_FashionDressDict = new();
    int m_LastMountId;

    public int LastMountId { get => m_LastMountId; set => m_LastMountId = value; }

    /// <summary>The dress on each part; 0 where one was taken off.</summary>
    public Map<int, int> CurOnDressDict => m_CurOnDressDict;

    /// <summary>None unless the player owns it.</summary>
    public FashionDressInfo? GetDress(int part, int dressId) =>
        m_FashionDressDict.TryGetValue(part, out var dresses) ? dresses.Find(dress => dress.DressId == dressId) : null;

    public void SetAllFashionDressData(CC_FashionDressAllInfoSync msg)
    {
        m_FashionDressDict.Clear();
        foreach (var part in msg.DressData)
        {
            foreach (var dress in part.DressList)
                AddDressToFashionDress(part.PartType, dress);
        }
    }

    /// <summary>Adds the dress, or renews the one that is there.</summary>
    public void AddDressToFashionDress(int part, PbFashionDressInfo? dress)
    {
        if (dress == null)
            return;
        if (GetDress(part, dress.DressId) is { } known)
        {
            (known.RenewTimes, known.UseLife) = (dress.RenewTimes, dress.RemainTime);
            return;
        }
        if (!m_FashionDressDict.TryGetValue(part, out var dresses))
            m_FashionDressDict[part] = dresses = [];
        dresses.Add(new(dress.DressId, dress.RenewTimes, dress.RemainTime));
    }

    public void ChangeFashionDressOnRoleInfo(PbFashionDressOnRoleInfo worn) => m_CurOnDressDict[worn.PartType] = worn.DressId;

    public void Reset()
    {
        LastMountId = 0;
        m_CurOnDressDict.Clear();
        m_FashionDressDict.Clear();
    }
}
