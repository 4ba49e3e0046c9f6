/*
 * Carries out magic that acts on this client: a target lock, a special chat or a change of skill
 * speed. NylMagicMgr calls OnInit first, then OnEnter, at once if the row's interval is negative
 * and otherwise from a timer, and OnExit on removal. The attribute type kept by OnInit picks the
 * branch in both.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The magic that changes what this client does: the gun locks on or fires faster, a fish has something to say.</summary>
public sealed class NylFunctionMagic : NylMagicEmpty
{
    ZqMagicAttributeType attributeType;
    int NormalSpeed;

    int Value => MagicDeploy.Attribute?.AttributeValue ?? 0;

    NylSkillMgr? Skills => Master.GetCustomComponent<NylSkillMgr>();

    /// <summary>
    /// Value is a percentage of the base speed: 30 on a base of 200 gives 60. Abs leaves the sign
    /// to Value, and halves round to the even number, so 2.5 becomes 2.
    /// </summary>
    int Bonus => (int)Math.Round(Value * Math.Abs(NormalSpeed) / 100.0);

    public override void OnInit(NylUnit master, NylUnit? adder, Config_Magic row, int buffId)
    {
        base.OnInit(master, adder, row, buffId);
        attributeType = row.Attribute?.AttributeType ?? default;
        if (attributeType != ZqMagicAttributeType.Violent)
            return;
        NormalSpeed = NylSkillMgr.BaseSpeed;
        Skills?.NormalSpeed = NormalSpeed;
    }

    public override void OnEnter()
    {
        // A dead unit gets no effect unless isRebornBuff is set.
        if (!Master.Exists() || !(Master.IsAlive || Master.isRebornBuff))
            return;
        switch (attributeType)
        {
            case ZqMagicAttributeType.LockTarget:
                NylLuaUtils.OnLockTarget(Master, true, Value);
                break;
            case ZqMagicAttributeType.ChitChat:
                Master.AddCustomComponent<NylAutoChatMgr>()?.OnPlaySpecialChat(Value);
                break;
            case ZqMagicAttributeType.Violent:
                Skills?.NormalSpeed += Bonus;
                break;
        }
    }

    public override void OnExit()
    {
        if (attributeType == ZqMagicAttributeType.LockTarget)
            NylLuaUtils.OnLockTarget(Master, false, Value);
        else if (attributeType == ZqMagicAttributeType.Violent)
            Skills?.NormalSpeed -= Bonus;
    }
}
