using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Something that has happened at the bid desk.</summary>
public sealed class BidItemRecord
{
    /// <summary>Its number at the desk, from 0.</summary>
    public int Index;
    public long RoleGuid;
    public string NickName = "";
    public int Price;
    public ZqBidRecordType RecordType;

    public void ConvertFromPb(PbBidRecord info) =>
        (RoleGuid, NickName, Price, RecordType, Index) = (info.RoleGuid, info.Nick, info.Price, (ZqBidRecordType)info.RecordType, info.Index);
}
