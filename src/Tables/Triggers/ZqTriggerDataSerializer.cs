using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Records of one kind, for all triggers that have such a one.</summary>
public sealed class ZqTriggerDataSerializer : DataAsset
{
    ZqTriggerDataBase[] serializerDatas = [];

    public string DataName => Name;

    /// <summary>The first record of a trigger, or null.</summary>
    public ZqTriggerDataBase? OnGetTriggerData(int triggerId) => Array.Find(serializerDatas, data => data.DataIndex == triggerId);

    public ZqTriggerDataBase[] OnGetDataBases() => serializerDatas;

    public override void Read(ReadOnlySpan<byte> bytes) => serializerDatas = RecordFile.Read<ZqTriggerDataBase>(bytes);
}
