/*
 * Copies the servers' records into the avatar's fields, with one Fill for each kind of record. The
 * two role records mark the avatar as not yet initialised, and the player record marks it as
 * initialised. Players and monsters share SetPlace and SetFight for position, skills, bans and
 * buffs. The base and player records end by raising an event, through which features read their
 * own parts of the same record.
 */
using Google.Protobuf.Collections;
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>How the servers' records of a role or monster fill an avatar. A part that a record leaves out stays as it was.</summary>
public partial class Avatar
{
    /// <summary>Features take their share of the records here; each adds its own when it registers.</summary>
    event Action<PbBaseRoleFullInfo>? FillingBaseInfo;

    /// <summary>
    /// Raised at the end of the player record, when name, place, attributes and fight state are
    /// already set, so subscribers may rely on them.
    /// </summary>
    event Action<PbPlayerInfo>? FillingPlayerInfo;

    /// <summary>The record of the player's own role, on the way into a room: the world follows with the other record.</summary>
    internal void Fill(PbCellRoleFullInfo info)
    {
        // Inited stays false until Fill(PbPlayerInfo) sets it.
        IsOnGround = Inited = InWorld = false;
        SetRole(info.NickName, info.HeroId, info.Level);
        // Goes through the property, not m_Guid, because the setter also changes the entity's ID.
        Guid = info.Guid;
        m_DragonCrystal = info.DragonCrystal;
        m_BindDragonCrystal = info.BindDracrystal;
        m_Gold = info.Gold;
        m_Exp = info.Exp;
        m_ArenaCash = info.ArenaCash;
        m_TotalArenaCash = info.TotalArenaCash;
        m_GoldenCash = info.GoldenCash;
        m_TitleId = info.TitleId;
        m_QuickUseItem = info.QuickUseItemId;
        m_vipLv = info.VipLevel;
        m_vipExp = info.VipExp;
        m_userId = info.UserId;
        m_Guild = info.GuildId;
        m_GuildContribution = info.GuildContribution;
        m_GuildPresident = info.GuildPresident;
        m_UidIntro = info.UidIntro;
    }

    /// <summary>
    /// Takes only ChangeInfo itself; the rest of the record reaches the avatar through the
    /// subscribers of FillingBaseInfo.
    /// </summary>
    internal void Fill(PbBaseRoleFullInfo info)
    {
        IsOnGround = Inited = InWorld = false;
        m_ChangeInfo = info.ChangeInfoEnable;
        FillingBaseInfo?.Invoke(info);
    }

    internal void Fill(PbPlayerInfo info)
    {
        // Set before the rest, so the subscribers below already see the avatar as initialised.
        // InWorld and Guid are not touched by this record.
        IsOnGround = Inited = true;
        SetRole(info.NickName, info.RoleType, info.Level);
        m_TitleId = info.TitleId;
        m_photo = info.HeadImgUrl;
        m_gun = info.GunId;
        m_fishingSeat = info.Seat;
        m_vipLv = info.VipLv;
        SetPlace(info.Positon, info.Rotaion);
        // The last argument is false here, but true for the base attributes and for a monster's
        // AttrInfo; keep that difference if the Fill methods are ever merged.
        m_AttrInfo.ConvertFromPbInfo(info.AttrInfo, this, false);
        m_AttrBaseInfo.ConvertFromPbInfo(info.AttrBaseInfo, this, true);
        SetFight(info.CampId, info.IgnoreDamage, info.EquipSkills, info.BanDebuffData, info.BanOperateData, info.BuffData);
        FillingPlayerInfo?.Invoke(info);
    }

    /// <summary>
    /// Brings no name, role or level and leaves Inited alone. It is the one record here that sets
    /// the shield.
    /// </summary>
    internal void Fill(PbNpcInfo info)
    {
        SetPlace(info.Positon, info.Rotaion);
        SetFight(info.CampId, info.IgnoreDamage, info.EquipSkills, info.BanDebuffData, info.BanOperateData, info.BuffData);
        SetShield(info.ShieldHpData);
        m_AttrInfo.ConvertFromPbInfo(info.AttrInfo, this, true);
    }

    void SetShield(PbShieldHpInfo? info)
    {
        // A record without a shield part keeps the last known shield, while one with an empty map
        // clears the old entries.
        if (info == null)
            return;
        m_ShieldHp = info.ShieldHp;
        m_ShieldHpMap.Clear();
        for (int i = 0; i < info.ShieldHpMap.Count; i++)
            m_ShieldHpMap[info.ShieldHpMap[i].SrcIndex] = info.ShieldHpMap[i].ShieldHp;
    }

    /// <summary>
    /// A repeated field that was not sent reads as empty, not null, so such a record clears the
    /// skills instead of keeping them.
    /// </summary>
    void SetEquipSkills(RepeatedField<PbEquipSkillInfo> skills)
    {
        m_EquipSkills.Clear();
        for (int i = 0; i < skills.Count; i++)
            m_EquipSkills.Add(new(skills[i].SkillId, skills[i].SkillCd));
    }

    void SetBans(RepeatedField<PbBanDebuffUnitInfo> bans)
    {
        m_BanDebuff.Clear();
        for (int i = 0; i < bans.Count; i++)
            SetBan(m_BanDebuff, bans[i].DebuffType, bans[i].DebuffValue);
    }

    void SetBans(RepeatedField<PbBanOpearteUnitInfo> bans)
    {
        m_BanOperate.Clear();
        for (int i = 0; i < bans.Count; i++)
            SetBan(m_BanOperate, bans[i].BanType, bans[i].BanValue);
    }

    static void SetBan(Map<int, int> bans, int type, int value)
    {
        // Keeps just the bans in force: from (2, 1) and (5, 0) only key 2 is stored. A zero is
        // skipped, not removed, so the callers must clear the map first.
        if (value > 0)
            bans[type] = value;
    }

    void SetRole(string name, int roleType, int level)
    {
        // Writes the field and its copy in AvatarData together; the setters of Nickname, HeroId
        // and Level change the field alone.
        AvatarData.PlayerName = m_Name = name;
        AvatarData.RoleType = m_HeroId = roleType;
        AvatarData.Level = m_Level = level;
    }

    void SetPlace(Vector3? at, Vector3? turn)
    {
        position.Set(at);
        // Only Y is taken, so X and Z keep their values; an unknown turn leaves the rotation as it
        // was.
        if (Vector3.IsKnown(turn))
            rotation.Y = turn.Y;
    }

    void SetFight(int campId, int ignoreDamage, RepeatedField<PbEquipSkillInfo> skills, RepeatedField<PbBanDebuffUnitInfo> debuffs,
        RepeatedField<PbBanOpearteUnitInfo> operations, RepeatedField<PbBuffInfo> buffs)
    {
        m_CampId = campId;
        m_IgnoreDamage = ignoreDamage;
        SetEquipSkills(skills);
        SetBans(debuffs);
        SetBans(operations);
        // AddBuff only adds, so the buffs of the previous record must go first.
        ClearBuffs();
        for (int i = 0; i < buffs.Count; i++)
            AddBuff(buffs[i]);
    }
}
