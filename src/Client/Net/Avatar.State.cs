/*
 * Holds the values that the servers report for an avatar, whether player or monster. Each property
 * reads the public field behind it, so both names show the same value at once. The Fill methods
 * write the fields, partly directly and partly through helpers, and Reset brings the object back
 * to an empty monster for its next use. Maps, lists and attribute objects are emptied and refilled
 * in place, so a reference that someone keeps will change with the next record.
 */
using Oxnyl.Client;

namespace ZqNetWork;

/// <summary>What the servers have told of a role or monster. Scripts know each value both by its field and by its property.</summary>
public partial class Avatar
{
    /// <summary>
    /// Set the guid through Guid and not through m_Guid, or the entity's ID stays behind.
    /// </summary>
    public long m_Guid, m_userId, m_UidIntro, m_Exp;
    public string m_Name = "", m_photo = "";
    public bool m_IsPlayer, m_ChangeInfo, m_IsDouble;
    /// <summary>
    /// m_HeroId is filled from HeroId in the player's own role record and from RoleType in the
    /// player record.
    /// </summary>
    public int m_HeroId, m_Level, m_vipLv, m_vipExp, m_TitleId, m_QuickUseItem, m_TeamMatchTargetId, m_gun, m_fishingSeat;
    /// <summary>
    /// The Fill methods set the crystals and m_Gold, but not the gamble amounts or m_TakeGold.
    /// </summary>
    public long m_DragonCrystal, m_BindDragonCrystal, m_Gold, m_GambleGold, m_GambleGem, m_GambleEnvelope, m_TakeGold;
    public long m_ArenaCash, m_TotalArenaCash, m_GoldenCash;
    public long m_Guild, m_GuildContribution, m_GuildPresident;
    /// <summary>
    /// The properties for these five only read, so new values have to be written to the fields.
    /// </summary>
    public int m_FightValue, m_Equipvalue, m_Skillvalue, m_GuardianValue, m_LevelValue;
    /// <summary>
    /// m_ShieldHp is copied from the record, not summed from m_ShieldHpMap, so changing one does
    /// not update the other.
    /// </summary>
    public int m_CampId, m_IgnoreDamage, m_ShieldHp;
    /// <summary>
    /// The shield map is keyed by the SrcIndex of each entry, the ban maps by the type of debuff or
    /// operation.
    /// </summary>
    public Map<int, int> m_ShieldHpMap = new(), m_BanDebuff = new(), m_BanOperate = new();
    /// <summary>
    /// Must not be null: the Fill methods and Reset call methods on these objects without a check.
    /// </summary>
    public CharacterProperty m_AttrInfo = new(), m_AttrBaseInfo = new();
    public List<EquipSkillInfo> m_EquipSkills = [];

    /// <summary>It is the entity id as well.</summary>
    public long Guid { get => m_Guid; set => ID = m_Guid = value; }

    /// <summary>Any player's, not only the own.</summary>
    public bool IsPlayerAvatar { get => m_IsPlayer; set => m_IsPlayer = value; }

    /// <summary>
    /// Changes the field only; AvatarData.PlayerName keeps the old name until SetRole or Reset
    /// runs.
    /// </summary>
    public string Nickname { get => m_Name; set => m_Name = value; }

    public int HeroId { get => m_HeroId; set => m_HeroId = value; }

    public int Level { get => m_Level; set => m_Level = value; }

    public long Exp { get => m_Exp; set => m_Exp = value; }

    public long DragonCrystal { get => m_DragonCrystal; set => m_DragonCrystal = value; }

    public long BindDragonCrystal { get => m_BindDragonCrystal; set => m_BindDragonCrystal = value; }

    public long Gold { get => m_Gold; set => m_Gold = value; }

    public long GambleGold { get => m_GambleGold; set => m_GambleGold = value; }

    public long GambleGem { get => m_GambleGem; set => m_GambleGem = value; }

    public long GambleEnvelope { get => m_GambleEnvelope; set => m_GambleEnvelope = value; }

    public long TakeGold { get => m_TakeGold; set => m_TakeGold = value; }

    public long ArenaCash { get => m_ArenaCash; set => m_ArenaCash = value; }

    public long TotalArenaCash { get => m_TotalArenaCash; set => m_TotalArenaCash = value; }

    public long GoldenCash { get => m_GoldenCash; set => m_GoldenCash = value; }

    /// <summary>The address of the head picture.</summary>
    public string Photo { get => m_photo; set => m_photo = value; }

    /// <summary>
    /// Reads and writes m_gun, which the player record fills from GunId.
    /// </summary>
    public int GunId { get => m_gun; set => m_gun = value; }

    public int FishingSeat { get => m_fishingSeat; set => m_fishingSeat = value; }

    public bool IsDouble { get => m_IsDouble; set => m_IsDouble = value; }

    /// <summary>Whether the player may change name and picture.</summary>
    public bool ChangeInfo { get => m_ChangeInfo; set => m_ChangeInfo = value; }

    public long Guild { get => m_Guild; set => m_Guild = value; }

    public long GuildContribution { get => m_GuildContribution; set => m_GuildContribution = value; }

    public long GuildPresident { get => m_GuildPresident; set => m_GuildPresident = value; }

    public long UidIntro { get => m_UidIntro; set => m_UidIntro = value; }

    public long UserId { get => m_userId; set => m_userId = value; }

    public int VipLv { get => m_vipLv; set => m_vipLv = value; }

    public int VipExp { get => m_vipExp; set => m_vipExp = value; }

    public int CampId { get => m_CampId; set => m_CampId = value; }

    public int TitleId { get => m_TitleId; set => m_TitleId = value; }

    public int TeamMatchTargetId { get => m_TeamMatchTargetId; set => m_TeamMatchTargetId = value; }

    public int QuickUseItem { get => m_QuickUseItem; set => m_QuickUseItem = value; }

    [ForOthers]
    public int FightValue => m_FightValue;

    [ForOthers]
    public int Equipvalue => m_Equipvalue;

    [ForOthers]
    public int Skillvalue => m_Skillvalue;

    [ForOthers]
    public int GuardianValue => m_GuardianValue;

    [ForOthers]
    public int LevelValue => m_LevelValue;

    public int IgnoreDamage { get => m_IgnoreDamage; set => m_IgnoreDamage = value; }

    public int ShieldHp { get => m_ShieldHp; set => m_ShieldHp = value; }

    /// <summary>
    /// The setter takes over the map it is given without copying it, so the next shield record or
    /// Reset will clear the caller's own map.
    /// </summary>
    [ForOthers]
    public Map<int, int> ShieldHpMap { get => m_ShieldHpMap; set => m_ShieldHpMap = value; }

    public CharacterProperty AttrInfo { get => m_AttrInfo; set => m_AttrInfo = value; }

    public CharacterProperty AttrBaseInfo { get => m_AttrBaseInfo; set => m_AttrBaseInfo = value; }

    /// <summary>
    /// As with the shield map, a list assigned here is kept, not copied, and is cleared and
    /// refilled by the next fight record.
    /// </summary>
    [ForOthers]
    public List<EquipSkillInfo> EquipSkills { get => m_EquipSkills; set => m_EquipSkills = value; }

    /// <summary>Bans by kind of debuff; only those in force.</summary>
    public Map<int, int> BanDebuff { get => m_BanDebuff; set => m_BanDebuff = value; }

    /// <summary>Bans by kind of operation; only those in force.</summary>
    public Map<int, int> BanOperate { get => m_BanOperate; set => m_BanOperate = value; }

    /// <summary>
    /// Runs from the base class outwards: the entity first, then the values held here, and the
    /// features last.
    /// </summary>
    public override void Reset()
    {
        base.Reset();
        // An object that served as a player goes back to being a monster, whatever it was before.
        SetKind(ZqAvatarType.Monster);
        // AvatarData holds copies of name, role and level, so it is reset along with the fields
        // cleared below.
        AvatarData.Reset();
        m_Name = "";
        // The chains are split by type: an int cannot take its value from a long, so a long field
        // must not stand to the right of an int one.
        m_HeroId = m_Level = m_gun = m_CampId = m_TitleId = m_TeamMatchTargetId = m_QuickUseItem = m_IgnoreDamage = m_ShieldHp = 0;
        m_FightValue = m_Equipvalue = m_Skillvalue = m_GuardianValue = m_LevelValue = 0;
        // Clears m_Guid directly, past the setter, so this line does not touch ID.
        m_Guid = m_Exp = m_DragonCrystal = m_BindDragonCrystal = m_Gold = m_GambleGold = m_GambleGem = m_GambleEnvelope = m_TakeGold = 0;
        m_ArenaCash = m_TotalArenaCash = m_GoldenCash = m_Guild = m_GuildContribution = m_GuildPresident = 0;
        m_IsDouble = m_ChangeInfo = false;
        // Emptied rather than replaced, so those who hold the map see it empty too.
        m_ShieldHpMap.Clear();
        m_AttrInfo.Reset();
        m_AttrBaseInfo.Reset();
        m_EquipSkills.Clear();
        m_BanDebuff.Clear();
        m_BanOperate.Clear();
        ClearBuffs();
        // Comes last so that subscribers find the values above already cleared; without
        // subscribers nothing happens.
        Resetting?.Invoke();
    }
}
