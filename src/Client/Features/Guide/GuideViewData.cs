using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The mask that leaves only the target to be touched.</summary>
public sealed class GuideViewData(Transform view)
{
    public readonly Transform View = view;
    public readonly Group ViewGroup = view.Object.GetOrAddComponent<Group>();

    /// <summary>A copy of the target that shrinks onto it after a miss.</summary>
    public readonly Image MaskView = view.Find("GuideMask")!.Object.GetComponent<Image>()!;

    public readonly Image MaskIcon = view.Find("mask")!.Object.GetComponent<Image>()!;

    /// <summary>Holds the lifted target.</summary>
    public readonly Transform ViewVessel = view.Find("ViewVessel")!;

    /// <summary>Covers the target too, while the tip is typed.</summary>
    public readonly Group MaskGroup = view.Find("MaskForbid")!.Object.GetComponent<Group>()!;

    public readonly Button BtnNextGuid = view.Find("next")!.Object.GetComponent<Button>()!;

    /// <summary>The guide whose mask is shown.</summary>
    public int Guide;

    public bool IsTips;

    internal void SetShown(bool isShown)
    {
        (ViewGroup.Alpha, ViewGroup.IsTouchable, MaskGroup.IsTouchable) = (isShown ? 1 : 0, isShown, false);
        BtnNextGuid.Object.IsActive = false;
        BtnNextGuid.Clicked.RemoveAll();
    }
}
