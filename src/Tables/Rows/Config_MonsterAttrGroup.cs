namespace Oxnyl.Client;

/// <summary>The attributes of a group of monsters at each level.</summary>
[Table(50)]
public sealed class Config_MonsterAttrGroup : ConfigRow<Config_MonsterAttrGroup>
{
    public int ID;
    public string desc;
    public int AttrGroupId, Level;
    [IdOf<Config_Roles>] public int AttrId;
    public int DropId, AttrExp;
}
