/*
 * Turns the events of a fight into animations, effects, speech and floating numbers. Listeners
 * ties event types to small handlers, which look up the unit with UnitOf and pass it on. UnitOf
 * gives null for a unit that cannot be shown, and the methods that take a nullable unit then do
 * nothing to it. Blows run through Show to Wound, and the texts for blows and cures end in
 * ShowNumber.
 */
using System.Numerics;
using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;
using NetVector = Q7GameMessage.Vector3;
using Vector3 = System.Numerics.Vector3;

namespace Oxnyl.Client;

/// <summary>Shows what the servers say of a fight: blows, wounds and cures, and what monsters are up to. Their moves come by themselves.</summary>
public sealed class FightShow : GameFeature
{
    const int HitCue = 281014, TalkTime = 3000;

    static readonly Color own = new(1, 0.89f, 0.48f), others = new(0.85f, 0.95f, 1), wound = new(1, 0.42f, 0.42f), cure = new(0.36f, 0.88f, 0.54f);

    public override Dictionary<EntityEventType, Delegate> Listeners => new()
    {
        [EntityEventType.AvatarDamager] = (Avatar hit, Avatar.DamageNetData blow) => Show(UnitOf(hit), blow),
        [EntityEventType.AvatarTreat] = (Avatar healed, long _, int _, int amount) => Cure(UnitOf(healed), amount),
        [EntityEventType.BhvGoToEnemy] = (Avatar monster, float _, NetVector? _) => Walk(UnitOf(monster)),
        [EntityEventType.BhvGoBornLocation] = (Avatar monster) => Walk(UnitOf(monster)),
        [EntityEventType.BhvStop] = (Avatar monster) => Play(UnitOf(monster), "Idle"),
        [EntityEventType.BhvPlayAction] = (Avatar monster, string action) => Play(UnitOf(monster), action),
        [EntityEventType.BhvWarningWaitTime] = (Avatar monster, int _, int skill, long _) => Warn(UnitOf(monster), skill),
        [EntityEventType.BhvUseSkillWait] = (Avatar monster, BhvArg_UseSkillWait use) => Strike(UnitOf(monster), use.SkillUid, UnitOf(use.TargetGuid)),
        [EntityEventType.BhvStartTalk] = (Avatar monster, BhvArg_StartTalk talk) => Talk(UnitOf(monster), talk.TalkId),
    };

    static AdventureScene? Scene => NylGameCore.Instance?.SceneMgr.currentScene as AdventureScene;

    public static void Wound(NylUnit unit, int damage, bool isCritical, bool isOwnBlow)
    {
        unit.GetCustomComponent<NylLifeMgr>()?.OnFlashWhite();
        unit.Expression.Load(HitCue, new Vector3(0, unit.CharacterHeight / 2, 0), true, ZqExpressionQueueType.None);
        // Only an idle unit plays Hurt, so a blow does not cut off a walk or a strike.
        if (unit.GetCustomComponent<NylAnimatorMgr>()?.IsName("Idle", 0) == true)
            Play(unit, "Hurt");
        // Colour tells whose blow it is: wound on the player's own unit, own for the player's
        // blow, others for the rest. A critical blow is largest whoever strikes: 120 from another
        // player on a monster reads "120!" in the others colour at 1.25, where a plain one would
        // have 0.6.
        ShowNumber(unit, isCritical ? $"{damage}!" : NylFactoryMgr.NumberText(damage), unit.IsMaster ? wound : isOwnBlow ? own : others,
            isCritical ? 1.25f : unit.IsMaster || isOwnBlow ? 0.85f : 0.6f);
    }

    public static void Cure(NylUnit? unit, int amount)
    {
        if (unit != null && amount > 0)
            ShowNumber(unit, $"+{amount}", cure, 1);
    }

    public static void Walk(NylUnit? monster) => Play(monster, "Swim");

    /// <summary>Marks the ground that a monster is about to strike.</summary>
    public static void Warn(NylUnit? monster, int skillId)
    {
        Play(monster, "Warn");
        // Without a row for the skill, 0 goes to Load as the effect's id.
        monster?.Expression.Load(SkillOf(skillId)?.WarnExpressId ?? 0, Vector3.Zero, false, ZqExpressionQueueType.Skill);
    }

    public static void Strike(NylUnit? monster, int skillId, NylUnit? target)
    {
        if (monster == null || SkillOf(skillId) is not { } skill)
            return;
        // Height is dropped so that the monster turns without tilting: a target 3 across, 2 up and
        // 4 ahead gives (3, 0, 4). One straight above or below leaves no direction, and the
        // monster keeps its heading.
        if (target != null && (target.NetPosition - monster.NetPosition) with { Y = 0 } is var way && way != Vector3.Zero)
            monster.Transform.Rotation = Angles.Look(way);
        monster.GetCustomComponent<NylAnimatorMgr>()?.PlayAction(skill.Trigger, 0, 0);
        monster.Expression.Load(skill.Expression, Vector3.Zero, false, ZqExpressionQueueType.Skill);
    }

    static void Show(NylUnit? unit, Avatar.DamageNetData blow)
    {
        if (unit == null)
            return;
        if (blow.atkRetType == ZqAtkRetType.Hit)
        {
            bool isOwn = blow.attacker == Gate.Instance.PlayerEntityID;
            Scene?.OnBlow(unit, isOwn);
            // A hit shows its number through Wound; of the other results, Miss has its own word
            // and the rest read "Immune".
            Wound(unit, blow.damage, blow.isCritical, isOwn);
        }
        else
            ShowNumber(unit, blow.atkRetType == ZqAtkRetType.Miss ? "Miss" : "Immune", others, 0.85f);
    }

    static void Talk(NylUnit? monster, int talkId)
    {
        if (monster?.GetCustomComponent<NylAutoChatMgr>() is not { } chat)
            return;
        chat.OnPlayChat(talkId);
        monster.After(TalkTime, chat.OnHideChat);
    }

    static void Play(NylUnit? unit, string action) => unit?.GetCustomComponent<NylAnimatorMgr>()?.PlayAction(action);

    /// <summary>
    /// Takes two steps: the id finds a basis row, and that row's SkillId finds the skill. A missing
    /// basis row makes the second lookup use 0.
    /// </summary>
    static Config_UnitsSkill? SkillOf(int id) => Config_UnitsSkill.GetData(Config_UnitsSkillBasis.GetData(id)?.SkillId ?? 0);

    static NylUnit? UnitOf(Avatar avatar) => UnitOf(avatar.ID);

    /// <summary>
    /// Gives null outside an adventure scene and for a unit that is not active, so late events
    /// about such units show nothing.
    /// </summary>
    static NylUnit? UnitOf(long guid) =>
        Scene != null && NylFactoryMgr.GetUnitByGuid(guid).OrNone() is { CheckActive: true } unit ? unit : null;

    static void ShowNumber(NylUnit unit, string text, Color color, float scale) => NylSingle.GetSingle<NylDamagePool>()!.Load(number =>
    {
        if (number?.DamageText is not { } label)
            return;
        number.node!.SetParent(NylUiMgr.Instance.GetViewRoot(ZqUILayer.Window), keepWorldPose: false);
        // The scatter of 0.4 holds only during GeneralGold; the old value is put back because the
        // number comes from a pool and keeps its settings.
        float scatter = number.InitOffsetXRange;
        number.InitOffsetXRange = 0.4f;
        // The main colour lies 40% of the way from the given colour to white, the bottom one is
        // the given colour: a cure's red of 0.36 becomes 0.616 above.
        number.GeneralGold(text, unit.DamageNumberPosition + Vector3.UnitY * 0.9f, NylGameCommon.FontDictionary.GetValueOrDefault("CriticalFont"), scale);
        (number.InitOffsetXRange, label.Color, label.BottomColor) = (scatter, Color.Lerp(color, Color.White, 0.4f), color);
    });
}
