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

    public static CBuffInfo ConvertFromPb(PbBuffInfo info)
    {
        var buff = CBuffInfoPool.Instance.NewData();
        (buff.BuffGuid, buff.AddGuid, buff.BuffId, buff.durTime) = (info.BuffGuid, info.AddGuid, info.BuffId, info.DurTime);
        for (int i = 0; i < info.MagicList.Count; i++)
            buff.MaigcList.Add(new(info.MagicList[i].MagicId, info.MagicList[i].CurIndex, info.MagicList[i].DurTime));
        return buff;
    }

    /// <summary>Empties the buff and gives it back to its pool.</summary>
    public void Free()
    {
        BuffGuid = AddGuid = BuffId = durTime = 0;
        MaigcList.Clear();
        CBuffInfoPool.Instance.RecyleData(this);
    }
}

public readonly record struct CBuffMagicInfo(int MagicId, int CurIndex, int DurTime);

public sealed class CBuffInfoPool : BaseDataPool<CBuffInfo>
{
    CBuffInfoPool() { }

    public static CBuffInfoPool Instance { get; } = new();
}
