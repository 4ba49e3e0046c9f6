/*
 * Runs one skill button from binding to cooldown. OnCreated registers the listeners and step
 * actions and finds the parts; BindingNetSkill then gives the button its skill, price and picture.
 * A press goes through OnReleaseSkill to OnCastSkill, or waits in wantedUntil for CastIfWanted to
 * try again. Once SkillMgr reports a cooldown, OnLateStep starts Cool, which counts skillTime down
 * and ends in ResetSkillCd.
 */
using System.Globalization;
using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>The button of one skill: its picture, its price and its cooldown. It is hidden until the player's unit has a skill for its kind.</summary>
public sealed class NylNormalController : Component
{
    const float CoolingAlpha = 0.8f;

    /// <summary>Seconds for which a press waits for the end of a blow under way.</summary>
    const double Patience = 0.6;

    Image? iconImage, iconCooling;
    Group? coolGroup, consumption, gemNode;
    Text? coolingTime, gemTitle, propsTitle;
    NylSkillEmpty? skillEmpty;
    /// <summary>
    /// Full length of the running cooldown, by which Cool divides to fill the picture.
    /// </summary>
    float mSkillTime;
    int coolingTimer;
    /// <summary>
    /// World time until which a press is remembered; 0 when none is waiting.
    /// </summary>
    double wantedUntil;
    /// <summary>
    /// While true, OnLateStep looks for a cooldown to show. It turns false when the countdown
    /// starts or a cast fails, and true again in ResetSkillCd.
    /// </summary>
    bool mUsingSkill = true;
    /// <summary>
    /// The player's choice, which takes effect in prompt only once OnSure confirms it.
    /// </summary>
    bool tempprompt;

    /// <summary>The player does not want to be asked again.</summary>
    public static bool prompt { get; private set; }

    [Setting]
    public ZqSkillBtnType BtnType { get; set; }

    public ZqSkillSlotType SlotType { get; private set; }

    public int skillId { get; private set; }

    public NylSkillMgr? SkillMgr { get; private set; }

    /// <summary>Seconds until it can be pressed again.</summary>
    public float skillTime { get; private set; }

    public int ItemId { get; private set; }

    public int itemNum { get; private set; }

    public int GemConsume { get; private set; }

    static NylGameCore Core => NylGameCore.Instance!;

    public void OnInit()
    {
        Object.GetComponent<Button>()?.Clicked.Add(OnReleaseSkill);
        (iconImage, iconCooling, coolingTime) = (Part<Image>("Lack-of-magic"), Part<Image>("cooling"), Part<Text>("cooling/1"));
        (consumption, gemNode) = (Part<Group>("consumption"), Part<Group>("consumption/gemNun"));
        (gemTitle, propsTitle) = (Part<Text>("consumption/gemNun/gemNum"), Part<Text>("consumption/propsNum"));
        coolingTime?.Content = "";
        iconCooling?.Fill = FillKind.Radial;
        coolGroup = iconCooling?.Object.GetOrAddComponent<Group>();
        coolGroup?.IsTouchable = false;
        coolGroup?.Alpha = 0;
        consumption?.Alpha = 0;
        Object.IsActive = false;
    }

    public void BindingNetSkill(object?[] args)
    {
        // Expects the button kind, the skill manager, the skill id and a fourth value that is not
        // read; the icon path and the slot may follow. A missing path becomes "", a missing slot
        // the default. Other buttons' bindings are ignored.
        if (args is not [int button, var skills, int id, _, ..] || button != (int)BtnType)
            return;
        (SkillMgr, skillId, SlotType) = (skills as NylSkillMgr, id, args.ElementAtOrDefault(5) as ZqSkillSlotType? ?? default);
        skillEmpty = SkillMgr?.GetSkill(id);
        // A skill without a price row costs 0 of both, which hides the price group.
        var price = Config_UnitsSkillBasis.GetData(id)?.ItemConsume;
        (GemConsume, ItemId) = (price?.GemConsume ?? 0, price?.ItemId ?? 0);
        consumption?.Alpha = GemConsume > 0 || ItemId > 0 ? 1 : 0;
        gemTitle?.Content = (GemConsume / NylLuaUtils.GetCurrencyRatio()).ToString(CultureInfo.InvariantCulture);
        CountItems();
        Core.ExplorerMgr.Load<Sprite>(args.ElementAtOrDefault(4) as string ?? "", icon =>
        {
            // The picture arrives through a callback, by which time the button's image may be
            // gone.
            if (!icon.Exists() || !iconImage.Exists())
                return;
            iconImage.Sprite = icon;
            if (!Core.GuideMgr.IsUnlockNode(Object))
                Object.IsActive = true;
        });
    }

    public void OnReleaseSkill()
    {
        // A press during the cooldown is dropped, not remembered.
        if (skillTime > 0)
            return;
        // Between the blows of an automatic battle there is no gap that a hand could hit.
        bool mustWait = SlotType != ZqSkillSlotType.Normal && SkillMgr?.CurrentSkill is { IsBreak: false };
        // A blow that cannot be broken off makes the press wait: at time 10.0 it is kept until
        // 10.6. In the other case 0 clears an older wish before the cast.
        wantedUntil = mustWait ? World.Current.Time.Now + Patience : 0;
        if (!mustWait)
            OnCastSkill();
    }

    public void OnReleaseSkill(object?[] args)
    {
        if (args is [ZqSkillBtnType kind, ..] && kind == BtnType)
            OnReleaseSkill();
    }

    public void OnRecycleProps(object?[] args)
    {
        // Accepts the item id in any convertible number type, and recounts only for the item this
        // button uses.
        if (args is [IConvertible item, ..] && item.ToInt32(CultureInfo.InvariantCulture) == ItemId)
            CountItems();
    }

    [ForOthers]
    public void OnPrompt(bool isOn) => tempprompt = isOn;

    [ForOthers]
    public void OnSure()
    {
        prompt = tempprompt;
        OnCastSkill();
    }

    public void ResetSkillCd()
    {
        // Stops the countdown first, since this can also be called while Cool is still running.
        Core.TimerMgr.RemoveTimer(coolingTimer);
        (skillTime, mUsingSkill) = (0, true);
        coolGroup?.Alpha = 0;
        iconCooling?.Enabled = false;
        coolingTime?.Content = "";
        skillEmpty?.StopSkill();
        // With no skill here OnLateStep does nothing until the next cast or binding.
        skillEmpty = null;
    }

    protected override void OnCreated()
    {
        NylEventTrigger.AddListener(EventTriggerType.BindingNetSkill, BindingNetSkill);
        NylEventTrigger.AddListener(EventTriggerType.ReleaseSkill, OnReleaseSkill);
        NylEventTrigger.AddListener(EventTriggerType.RecycleProps, OnRecycleProps);
        EntityDeal.Instance.AddMoreCall(EntityEventType.BhvChangeBagItem, OnBagChanged);
        Core.UpActionMap[this] = CastIfWanted;
        Core.LateActionMap[this] = OnLateStep;
        OnInit();
    }

    protected override void OnDestroyed()
    {
        // The dispatchers are shared and would go on calling a destroyed button.
        NylEventTrigger.RemoveEvent(EventTriggerType.BindingNetSkill, BindingNetSkill);
        NylEventTrigger.RemoveEvent(EventTriggerType.ReleaseSkill, OnReleaseSkill);
        NylEventTrigger.RemoveEvent(EventTriggerType.RecycleProps, OnRecycleProps);
        EntityDeal.Instance.RemoveMoreCall(EntityEventType.BhvChangeBagItem, OnBagChanged);
    }

    T? Part<T>(string path) where T : Component => Transform.Find(path)?.Object.GetComponent<T>();

    void CastIfWanted()
    {
        // Once the blow allows it, the press goes through OnReleaseSkill again, which clears
        // wantedUntil, so one wish casts once. If the button is cooling by then, the wish just
        // runs out.
        if (World.Current.Time.Now < wantedUntil && SkillMgr?.CurrentSkill is not { IsBreak: false })
            OnReleaseSkill();
    }

    void OnCastSkill()
    {
        if (SkillMgr == null)
            return;
        skillEmpty = SkillMgr.GetSkillEmpty(SlotType);
        mUsingSkill = SkillMgr.CastSkill(SlotType);
        if (mUsingSkill)
        {
            // Takes one off at once, without waiting for the bag event; CountItems sets the real
            // number when that comes. ShowCount keeps it from falling below 0.
            ShowCount(itemNum - 1);
            NylEventTrigger.Diepatch(EventTriggerType.FishingSkill, BtnType, skillEmpty);
        }
        // Lets a cooldown that the cast has begun show at once instead of at the next late step.
        OnLateStep();
    }

    void OnBagChanged(Entity? entity, object[] args) => CountItems();

    /// <summary>
    /// An ItemId of 0 means that the skill uses no item; that and a missing avatar or bag count as
    /// 0.
    /// </summary>
    void CountItems() => ShowCount(ItemId > 0 ? Gate.Instance.PlayerAvatar?.SelfbagInfo?.GetItemCountByItemID(ItemId, RoleBagType.BagNormal) ?? 0 : 0);

    void ShowCount(int count)
    {
        itemNum = Math.Max(count, 0);
        // The gem price appears only when no item is left to pay with.
        gemNode?.Alpha = itemNum < 1 ? 1 : 0;
        propsTitle?.Content = itemNum < 1 ? "" : NylFactoryMgr.NumberText(itemNum);
    }

    void OnLateStep()
    {
        if (!mUsingSkill || skillEmpty == null || iconCooling == null || SkillMgr?.IsCooling(SlotType) != true)
            return;
        mUsingSkill = false;
        coolGroup?.Alpha = CoolingAlpha;
        iconCooling.Enabled = true;
        // Cooling is in milliseconds: 4500 gives 4.5 seconds.
        skillTime = mSkillTime = skillEmpty.Cooling * 0.001f;
        coolingTimer = Core.TimerMgr.AddTimer(Cool, 0, 0, 0);
    }

    bool Cool()
    {
        // The button can be destroyed while the timer still runs.
        if (!this.Exists())
            return false;
        if (skillTime <= 0)
        {
            ResetSkillCd();
            return false;
        }
        // Adding a half shows a begun second as a whole one: 2.3 becomes 2.8 and reads 3, and 0.2
        // reads 1.
        coolingTime?.Content = NylFactoryMgr.NumberText((int)MathF.Round(skillTime + 0.5f));
        skillTime -= World.Current.Time.Delta;
        // The share still left: 1.5 of 4.5 seconds fills a third. The last step can take skillTime
        // below 0, hence the floor.
        iconCooling!.FillAmount = Math.Max(0, skillTime / mSkillTime);
        return true;
    }
}
