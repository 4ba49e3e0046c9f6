using Q7GameMessage;

namespace ZqNetWork;

/// <summary>A kind of unit that the player may build with.</summary>
public sealed class CustomUnitItemInfo
{
    public int Id, Qlty, ChipCount;

    public void ConvertFromPb(PbCustomSceneUnitItem record) => (Id, Qlty, ChipCount) = (record.Id, record.Qlty, record.ChipCount);
}
