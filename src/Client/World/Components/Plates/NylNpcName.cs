using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A text above a unit: what it is worth, or what it says. It goes back to its pool by itself when the unit or the scene leaves.</summary>
public sealed class NylNpcName
{
    Group gGroup = null!;
    NylFollowTarget target = null!;
    Text? showName;
    RectTransform? rectTransform;

    /// <summary>None while the plate is in the pool.</summary>
    public NylUnit? Own { get; private set; }

    public Transform mTransform { get; private set; } = null!;

    public float height { get; private set; }

    /// <summary>What the unit said last about being seen.</summary>
    public bool render { get; private set; } = true;

    public bool show { get; private set; } = true;

    public bool IsPush { get; set; }

    static NylNamePool Pool => NylSingle.GetSingle<NylNamePool>()!;

    public void OnAwake(Transform view)
    {
        mTransform = view;
        gGroup = view.Object.GetOrAddComponent<Group>();
        gGroup.IsTouchable = false;
        target = view.Object.GetOrAddComponent<NylFollowTarget>();
        ShowAsWorth(false);
        IsPush = false;
    }

    /// <summary>A sum of gold in a speech bubble would tell a stranger nothing. Holds until the plate goes back.</summary>
    public void ShowAsWorth(bool isWorth)
    {
        ZqEngineTools.SetActive(mTransform.Find("worth"), isWorth);
        ZqEngineTools.SetActive(mTransform.Find("bg"), !isWorth);
        ZqEngineTools.SetActive(mTransform.Find("tip"), !isWorth);
        rectTransform = mTransform.Find(isWorth ? "worth" : "bg") as RectTransform;
        showName = rectTransform?.Find("name")?.Object.GetComponent<Text>();
        showName?.Size = 32;
    }

    public void Init(NylUnit? unit, string text, string title)
    {
        Own = unit;
        if (!unit.Exists())
        {
            Pool.Push(this);
            return;
        }
        NylEventTrigger.AddListener(EventTriggerType.NetDestructionAgent, OnNetDestructionAgent);
        NylEventTrigger.AddListener(EventTriggerType.StartUnLoadScene, OnStartUnLoadScene);
        NylUnitTools.AddListener(unit, ZqUnitEventType.ChangeRenderState, Active);
        height = NylGameCommon.GetConstantConfValue(ZqConstantType.NpcNameH) + unit.CharacterHeight;
        mTransform.SetParent(NylUiMgr.Instance.GetViewRoot(ZqUILayer.Follow), keepWorldPose: false);
        mTransform.LocalScale = Vector3.One;
        target.OnInit(unit, height + 0.25f, false);
        UpdateShowText(text);
        gGroup.Alpha = text.Length > 0 ? 1 : 0;
    }

    public void UpdateShowText(string text)
    {
        showName?.Content = text;
        rectTransform?.RefreshLayout();
    }

    public void SetActive(bool active) => gGroup.Alpha = (show = active) ? 1 : 0;

    /// <param name="args">Whether the unit is seen.</param>
    public void Active(NylUnit unit, object?[] args) => gGroup.Alpha = (render = args is [true, ..]) ? 1 : 0;

    public void OnNetDestructionAgent(object?[] args)
    {
        if (args is [NylUnit unit, ..] && unit == Own)
            Pool.Push(this);
    }

    public void OnStartUnLoadScene(object?[] args) => Pool.Push(this);

    /// <summary>The pool takes the plate back.</summary>
    public void OnDestroy()
    {
        IsPush = true;
        gGroup.Alpha = 0;
        target.Stop();
        if (mTransform.Exists())
            ShowAsWorth(false);
        NylEventTrigger.RemoveEvent(EventTriggerType.NetDestructionAgent, OnNetDestructionAgent);
        NylEventTrigger.RemoveEvent(EventTriggerType.StartUnLoadScene, OnStartUnLoadScene);
        NylUnitTools.RemoveEvent(Own, ZqUnitEventType.ChangeRenderState, Active);
        Own = null;
    }
}
