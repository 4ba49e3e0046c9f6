namespace Oxnyl.Client;

/// <summary>Events that are chosen from by weight when an item is used.</summary>
[Table(3)]
public sealed class Config_ItemRandomEvent : ConfigRow<Config_ItemRandomEvent>
{
    public int ID;
    public ClassItemEvent ItemEvent;

    public sealed class ClassItemEvent
    {
        public ClassUnit[] Unit;

        public sealed class ClassUnit
        {
            public int EventUid, Weight;
        }
    }
}
