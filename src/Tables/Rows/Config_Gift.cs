/*
 * Lists what a pack contains, each unit pairing an item's id in Config_Props with a count.
 */
namespace Oxnyl.Client;

/// <summary>Packs of items.</summary>
[Table(14)]
public sealed class Config_Gift : ConfigRow<Config_Gift>
{
    public int Id;
    public string GiftName;
    public ClassGiftGroup GiftGroup;

    public sealed class ClassGiftGroup
    {
        public ClassUnit[] Unit;

        public sealed class ClassUnit
        {
            [IdOf<Config_Props>] public int ItemUid;
            public int ItemCount;
        }
    }
}
