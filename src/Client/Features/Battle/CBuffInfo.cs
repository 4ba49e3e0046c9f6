using System.Diagnostics.CodeAnalysis;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A buff on an avatar.</summary>
public sealed class CBuffInfo
{
    public long BuffGuid;
    public long AddGuid;
    public int BuffId;
    public int durTime;

    /// <summary>What the buff does, in the server's order.</summary>
    public readonly List<CBuffMagicInfo> MaigcList = [];

    [return: NotNullIfNotNull(nameof(pbInfo))]
    public static CBuffInfo? ConvertFromPb(PbBuffInfo? pbInfo)
    {
        if (pbInfo == null)
            return null;
        var buff = CBuffInfoPool.Instance.NewData();
        (buff.BuffGuid, buff.AddGuid, buff.BuffId, buff.durTime) = (pbInfo.BuffGuid, pbInfo.AddGuid, pbInfo.BuffId, pbInfo.DurTime);
        for (int i = 0; i < pbInfo.MagicList.Count; i++)
            buff.MaigcList.Add(CBuffMagicInfo.ConvertFromPb(pbInfo.MagicList[i]));
        return buff;
    }

    /// <summary>Its magic goes back to the pool.</summary>
    public void Reset()
    {
        BuffGuid = AddGuid = BuffId = durTime = 0;
        foreach (var magic in MaigcList)
        {
            magic.Reset();
            CBuffMagicInfoPool.Instance.RecyleData(magic);
        }
        MaigcList.Clear();
    }

    /// <summary>Empties the buff and gives it back to its pool.</summary>
    public void Free()
    {
        Reset();
        CBuffInfoPool.Instance.RecyleData(this);
    }
}
