namespace Oxnyl.Client;

/// <summary>Bags that fill with time in the game. The rows go up by time.</summary>
[Table(2)]
public sealed class Config_LuckyBag : ConfigRow<Config_LuckyBag>
{
    public int ID;
    public string LuckyBagName;
    public NylLuckyType LuckyType;
    public string Des;
    [PathOf(PathKind.Picture)] public string IconPath;
    public ClassDropItemList DropItemList;

    /// <summary>Seconds in the game when this bag is full.</summary>
    public int OnlineTime;

    /// <summary>The part of the bar that belongs to this bag.</summary>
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

public enum NylLuckyType
{
    BlueLuckyBag, RedLuckyBag, GoldenLuckyBag,
}
