using Oxnyl.Protocol;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>One set of attributes of a role or monster.</summary>
public sealed class CharacterProperty
{
    readonly PbAttrInfo _info = new();

    public int MaxHp => _info.MaxHp;

    public int Hp => _info.Hp;

    public int MaxMp => _info.MaxMp;

    public int Mp => _info.Mp;

    public int HpReply => _info.HpReply;

    public int MpReply => _info.MpReply;

    public int RotateSpd => _info.RotateSpd;

    public ZqMoveMode MoveMode { get; set; }

    public int Spd => MoveMode == ZqMoveMode.Walk ? _info.WalkSpd : _info.RunSpd;

    public void Reset()
    {
        _info.Reset();
        MoveMode = ZqMoveMode.Walk;
    }

    /// <summary>Takes the server's values, if any came, and tells it when asked to. The move mode stays.</summary>
    public void ConvertFromPbInfo(PbAttrInfo? info, Avatar avatar, bool notify)
    {
        if (info == null)
            return;
        _info.Reset();
        _info.MergeFrom(info);
        if (notify)
            EntityDeal.Instance.Implementation(EntityEventType.AvatarChangeProperty, avatar);
    }
}
