/*
 * Holds the combat and movement numbers of one role or monster as plain ints. Server values enter
 * through ConvertFromPbInfo and blank ones through Reset; both replace the whole set in Copy, so
 * nothing here keeps hold of the message. The move mode lies outside that copy and decides which
 * speed Spd gives.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>One set of attributes of a role or monster.</summary>
public sealed class CharacterProperty
{
    /// <summary>
    /// Shared by all instances, so it must stay unwritten; Copy only reads it.
    /// </summary>
    static readonly PbAttrInfo _zero = new();

    public int m_MaxHp, m_Hp, m_MaxAttack, m_MinAttack, m_MaxMp, m_Mp;
    public int m_PhyDefence, m_MagDefence, m_PhyHitRate, m_MagHitRate, m_PhyDodge, m_MagDodge;
    public int m_PhyCritical, m_MagCritical, m_PhyCriticalMulti, m_MagCriticalMulti;
    public int m_PhyResistCritical, m_MagResistCritical, m_PhyResistCriMultiple, m_MagResistCriMultiple;
    public int m_KoRate, m_Ko, m_HpReply, m_MpReply, m_WalkSpd, m_RunSpd, m_RotateSpd;
    /// <summary>
    /// Any mode but Walk selects the run speed: with m_WalkSpd 2000 and m_RunSpd 5000, Walk gives
    /// 2000.
    /// </summary>
    public ZqMoveMode m_MoveMode;

    public int MaxHp => m_MaxHp;

    public int Hp => m_Hp;

    public int MaxMp => m_MaxMp;

    public int Mp => m_Mp;

    public int HpReply => m_HpReply;

    public int MpReply => m_MpReply;

    public int RotateSpd => m_RotateSpd;

    public ZqMoveMode MoveMode { get => m_MoveMode; set => m_MoveMode = value; }

    /// <summary>Thousandths of a unit in a second.</summary>
    public int Spd => m_MoveMode == ZqMoveMode.Walk ? m_WalkSpd : m_RunSpd;

    public void Reset()
    {
        Copy(_zero);
        m_MoveMode = ZqMoveMode.Walk;
    }

    /// <summary>Takes the server's values, if any came, and tells it when asked to. The move mode stays.</summary>
    public void ConvertFromPbInfo(PbAttrInfo? info, Avatar avatar, bool notify)
    {
        // Without values the old ones stay, and no event is raised even if notify is set.
        if (info == null)
            return;
        // Copied before the event, so that its handlers read the new values.
        Copy(info);
        if (notify)
            EntityDeal.Instance.Implementation(EntityEventType.AvatarChangeProperty, avatar);
    }

    /// <summary>
    /// A full replacement, not a merge: fields unset in the message overwrite with their defaults.
    /// An attribute missing here would also survive Reset.
    /// </summary>
    void Copy(PbAttrInfo info)
    {
        (m_MaxHp, m_Hp, m_HpReply) = (info.MaxHp, info.Hp, info.HpReply);
        (m_MaxMp, m_Mp, m_MpReply) = (info.MaxMp, info.Mp, info.MpReply);
        (m_MaxAttack, m_MinAttack) = (info.MaxAttack, info.MinAttack);
        (m_PhyDefence, m_MagDefence) = (info.PhyDefence, info.MagDefence);
        (m_PhyHitRate, m_MagHitRate) = (info.PhyHitRate, info.MagHitRate);
        (m_PhyDodge, m_MagDodge) = (info.PhyDodge, info.MagDodge);
        (m_PhyCritical, m_MagCritical) = (info.PhyCritical, info.MagCritical);
        (m_PhyCriticalMulti, m_MagCriticalMulti) = (info.PhyCriticalMulti, info.MagCriticalMulti);
        (m_PhyResistCritical, m_MagResistCritical) = (info.PhyResistCritical, info.MagResistCritical);
        (m_PhyResistCriMultiple, m_MagResistCriMultiple) = (info.PhyResistCriMultiple, info.MagResistCriMultiple);
        (m_KoRate, m_Ko) = (info.KoRate, info.Ko);
        (m_WalkSpd, m_RunSpd, m_RotateSpd) = (info.WalkSpd, info.RunSpd, info.RotateSpd);
    }
}
