namespace Oxnyl.Client;

/// <summary>What a unit must not do for now, and how well it withstands being weakened. The same ban may come from several sides.</summary>
public partial class NylUnit
{
    readonly List<ZqEBanType> banList = [];
    readonly Map<ZqDeBuffType, int> banDebuff = new();

    [ForOthers]
    public List<ZqEBanType> GetBanInts => banList;

    public bool GetBeBanType(ZqEBanType code) => banList.Contains(code);

    public void AddBanType(ZqEBanType code)
    {
        banList.Add(code);
        TellBan(code, BanChange.Added);
        if (code == ZqEBanType.All)
            NylUnitTools.Diepatch(ZqUnitEventType.BanAll, this);
    }

    public void RemoveBanType(ZqEBanType code)
    {
        banList.Remove(code);
        if (!banList.Contains(code))
            TellBan(code, BanChange.Ended);
    }

    public void CleanBanType()
    {
        banList.Clear();
        TellBan(ZqEBanType.All, BanChange.Dropped);
    }

    /// <summary>In how many of a hundred cases the unit withstands.</summary>
    public int GetBeDebuffType(ZqDeBuffType type) => banDebuff.TryGetValue(type, out int rate) ? rate : 0;

    [ForOthers]
    public void AddBanDebuffType(ZqDeBuffType type, int rate) => banDebuff[type] = GetBeDebuffType(type) + rate;

    [ForOthers]
    public void RemoveBanDebuffType(ZqDeBuffType type, int rate)
    {
        if (banDebuff.ContainsKey(type))
            banDebuff[type] -= rate;
    }

    void TellBan(ZqEBanType code, BanChange change)
    {
        if (CustomMap == null)
            return;
        // Not by the map's own cursor: a component may bring a ban while another walk tells all of them something else.
        foreach (var (_, component) in CustomMap)
            component.OnBan(code, change);
    }
}
