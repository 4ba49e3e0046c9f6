namespace Oxnyl.Client;

/// <summary>What a fish pays in one room, where that differs from its own row.</summary>
[Table(16)]
public sealed class Config_MonsterCopyMultiple : ConfigRow<Config_MonsterCopyMultiple>
{
    public int ID;
    [IdOf<Config_CopyType>] public int CopyID;
    [IdOf<Config_MonsterBasis>] public int MonsteID;
    public string MonsterName;
    public int MinMultiple, MaxMultiple;
}
