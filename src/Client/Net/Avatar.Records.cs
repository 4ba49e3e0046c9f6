using Google.Protobuf.Collections;
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>How the servers' records of a role or monster fill an avatar. A part that a record leaves out stays as it was.</summary>
public partial class Avatar
{
    /// <summary>Features take their share of the records here; each adds its own when it registers.</summary>
    event Action<PbCellRoleFullInfo>? FillingCellInfo;

    event Action<PbBaseRoleFullInfo>? FillingBaseInfo;

    event Action<PbPlayerInfo>? FillingPlayerInfo;

    /// <summary>The record of the player's own role, on the way into a room: the world follows with the other record.</summary>
    internal void Fill(PbCellRoleFullInfo info)
    {
        IsOnGround = Inited = InWorld = false;
        Name(info.NickName, info.HeroId, info.Level);
        Guid = info.Guid;
        DragonCrystal = info.DragonCrystal;
        BindDragonCrystal = info.BindDracrystal;
        Gold = info.Gold;
        Exp = info.Exp;
        ArenaCash = info.ArenaCash;
        TotalArenaCash = info.TotalArenaCash;
        GoldenCash = info.GoldenCash;
        TitleId = info.TitleId;
        QuickUseItem = info.QuickUseItemId;
        VipLv = info.VipLevel;
        VipExp = info.VipExp;
        UserId = info.UserId;
        Guild = info.GuildId;
        GuildContribution = info.GuildContribution;
        GuildPresident = info.GuildPresident;
        UidIntro = info.UidIntro;
        FillingCellInfo?.Invoke(info);
    }

    internal void Fill(PbBaseRoleFullInfo info)
    {
        IsOnGround = Inited = InWorld = false;
        ChangeInfo = info.ChangeInfoEnable;
        FillingBaseInfo?.Invoke(info);
    }

    internal void Fill(PbPlayerInfo info)
    {
        IsOnGround = Inited = true;
        Name(info.NickName, info.RoleType, info.Level);
        TitleId = info.TitleId;
        Photo = info.HeadImgUrl;
        GunId = info.GunId;
        FishingSeat = info.Seat;
        VipLv = info.VipLv;
        Place(info.Positon, info.Rotaion);
        AttrInfo.ConvertFromPbInfo(info.AttrInfo, this, false);
        AttrBaseInfo.ConvertFromPbInfo(info.AttrBaseInfo, this, true);
        Fight(info.CampId, info.IgnoreDamage, info.EquipSkills, info.BanDebuffData, info.BanOperateData, info.BuffData);
        FillingPlayerInfo?.Invoke(info);
    }

    internal void Fill(PbNpcInfo info)
    {
        Place(info.Positon, info.Rotaion);
        Fight(info.CampId, info.IgnoreDamage, info.EquipSkills, info.BanDebuffData, info.BanOperateData, info.BuffData);
        SetShield(info.ShieldHpData);
        AttrInfo.ConvertFromPbInfo(info.AttrInfo, this, true);
    }

    void SetShield(PbShieldHpInfo? info)
    {
        if (info == null)
            return;
        ShieldHp = info.ShieldHp;
        ShieldHpMap.Clear();
        for (int i = 0; i < info.ShieldHpMap.Count; i++)
            ShieldHpMap[info.ShieldHpMap[i].SrcIndex] = info.ShieldHpMap[i].ShieldHp;
    }

    void SetEquipSkills(RepeatedField<PbEquipSkillInfo> skills)
    {
        EquipSkills.Clear();
        for (int i = 0; i < skills.Count; i++)
            EquipSkills.Add(new(skills[i].SkillId, skills[i].SkillCd));
    }

    void SetBans(RepeatedField<PbBanDebuffUnitInfo> bans)
    {
        BanDebuff.Clear();
        for (int i = 0; i < bans.Count; i++)
            SetBan(BanDebuff, bans[i].DebuffType, bans[i].DebuffValue);
    }

    void SetBans(RepeatedField<PbBanOpearteUnitInfo> bans)
    {
        BanOperate.Clear();
        for (int i = 0; i < bans.Count; i++)
            SetBan(BanOperate, bans[i].BanType, bans[i].BanValue);
    }

    static void SetBan(Map<int, int> bans, int type, int value)
    {
        if (value > 0)
            bans[type] = value;
    }

    void Name(string name, int roleType, int level)
    {
        AvatarData.PlayerName = Nickname = name;
        AvatarData.RoleType = HeroId = roleType;
        AvatarData.Level = Level = level;
    }

    void Place(Vector3? position, Vector3? rotation)
    {
        Position.Set(position);
        if (rotation != null)
            Rotation.Y = rotation.Y;
    }

    void Fight(int campId, int ignoreDamage, RepeatedField<PbEquipSkillInfo> skills, RepeatedField<PbBanDebuffUnitInfo> debuffs,
        RepeatedField<PbBanOpearteUnitInfo> operations, RepeatedField<PbBuffInfo> buffs)
    {
        CampId = campId;
        IgnoreDamage = ignoreDamage;
        SetEquipSkills(skills);
        SetBans(debuffs);
        SetBans(operations);
        ClearBuffs();
        for (int i = 0; i < buffs.Count; i++)
            AddBuff(buffs[i]);
    }
}
