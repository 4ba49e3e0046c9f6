using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The stick on the screen, which the arrow keys push too. It steers the player's own unit in any scene in which he has a body.</summary>
public sealed class Stick : Component, IFrameStep, IPressable
{
    /// <summary>Of its reach: a smaller push does nothing.</summary>
    const float DeadZone = 0.2f;

    Camera? pressCamera;
    bool isPushed;

    [Setting]
    public RectTransform? Knob { get; set; }

    /// <summary>How far the knob goes, in canvas units.</summary>
    [Setting]
    public float Reach { get; set; } = 80;

    static NylUnit? Body => NylGameCore.Instance?.SceneMgr.currentScene?.Master.OrNone();

    public void OnPress(PointerEvent pointer) => pressCamera = NylUiMgr.Instance.ViewCamera;

    public void OnRelease(PointerEvent pointer) => pressCamera = null;

    public void OnFrame()
    {
        var push = Push();
        Knob?.AnchoredPosition = push * Reach;
        var body = Body;
        SetPushed(push.Length() > DeadZone && body is { IsAlive: true });
        // A blow is struck standing.
        if (isPushed && body!.GetCustomComponent<NylSkillMgr>()?.CurrentSkill is not { IsBreak: false })
            body.GetCustomComponent<NylMoveMgr>()?.OperationMove(Vector2.Normalize(push));
    }

    protected override void OnDisabled()
    {
        pressCamera = null;
        SetPushed(false);
    }

    Vector2 Push()
    {
        var pointer = World.Current.Pointer;
        var push = pointer.Selected.OrNone()?.GetComponent<InputField>() == null ? pointer.Input.Arrows : Vector2.Zero;
        if (pressCamera.Exists() && Object.Rect!.TryFromPixels(pointer.Position, pressCamera, out var local))
            push = (local - Object.Rect.Rect.Center) / Reach;
        return push / Math.Max(1, push.Length());
    }

    void SetPushed(bool pushed)
    {
        if (isPushed == pushed)
            return;
        isPushed = pushed;
        if (!pushed)
            Body?.GetCustomComponent<NylMoveMgr>()?.StopMove();
        NylEventTrigger.Diepatch(pushed ? EventTriggerType.StartRockerController : EventTriggerType.StopRockerController);
    }
}
