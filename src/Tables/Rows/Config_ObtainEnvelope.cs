namespace Oxnyl.Client;

/// <summary>Envelopes that fill as gold is spent. The rows go up by consumption.</summary>
[Table(2)]
public sealed class Config_ObtainEnvelope : ConfigRow<Config_ObtainEnvelope>
{
    public int ID;
    public string EnvelopeName;
    public NylEnvelopeType EnvelopeType;
    public string Des;
    [PathOf(PathKind.Picture)] public string IconPath;
    public ClassDropItemList DropItemList;

    /// <summary>Gold spent in all when this envelope is full.</summary>
    public int Consumption;
    public float StartProgress, ProgressOffset;
    public string Tips;

    public sealed class ClassDropItemList
    {
        public ClassDropItem[] DropItem;

        public sealed class ClassDropItem
        {
            public int Weight, Count;
        }
    }
}

public enum NylEnvelopeType
{
    Normal, Super, Supreme,
}
