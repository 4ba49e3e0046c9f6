namespace Oxnyl.Client;

/// <summary>On whom a skill works, and what may interrupt it.</summary>
[Table(11)]
public sealed class Config_Operate : ConfigRow<Config_Operate>
{
    public int ID;
    public string Des;
    public bool[] Player, Boos, EliteMonster, Monster;
    public bool Priority;
    [IdOf<Config_Enlarge>] public int Enlarge;
    [IdOf<Config_Break>] public int Break;
    public bool ContainSelf;
}
