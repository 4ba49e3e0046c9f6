/*
 * Sends unlock, update and wake-up requests for elements and announces the outcomes as events. The
 * three operations share one message, told apart by an operation code, and OperateElement fills it
 * for them all. Replies return under the same message id to HandleElementOperation, which picks
 * the event by that code.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The elements that guard a role. Nothing of them is kept here.</summary>
public partial class Avatar
{
    /// <summary>
    /// These codes travel in both the request and the reply, so changing one alters what is sent
    /// and which reply is recognised.
    /// </summary>
    const int UnlockElement = 0, UpdateElement = 1, WakeUpElement = 2;

    public void GetElementDetail() => CellCall(MsgId.CcGetElementDetail, Gate.BuildMsg<CC_GetElementDetailReq>());

    public void ElementUnlock(int elementId) => OperateElement(elementId, UnlockElement);

    public void ElementUpdate(int elementId, int itemId, bool useAll) => OperateElement(elementId, UpdateElement, itemId, useAll);

    public void ElementWakeUp(int elementId) => OperateElement(elementId, WakeUpElement);

    public void HandleElementOperation(CC_ElementOpResp m)
    {
        // A reply with an operation code other than these three raises nothing.
        switch (m.OpType)
        {
            case UnlockElement:
                Raise(EntityEventType.ElementUnlock, [m.Element]);
                break;
            case UpdateElement:
                Raise(EntityEventType.ElementUpdate, [m.Element]);
                break;
            case WakeUpElement:
                // Waking up also hands on the unlocked skill, so its listeners get two arguments
                // where the other two events give one.
                Raise(EntityEventType.ElementWakeUp, m.Element, m.UnlockSkill);
                break;
        }
    }

    public void HandleGetElementDetail(CC_GetElementDetailResp m) => Raise(EntityEventType.GetElementDetail, m.ElementList, m.SkillList);

    void RegisterGuardianMsg()
    {
        On<CC_ElementOpResp>(MsgId.CcElementOpration, HandleElementOperation);
        On<CC_GetElementDetailResp>(MsgId.CcGetElementDetail, HandleGetElementDetail);
    }

    /// <summary>
    /// Unlocking and waking up leave the last two parameters out, so they send item 0 and useAll
    /// false.
    /// </summary>
    void OperateElement(int elementId, int operation, int itemId = 0, bool useAll = false) =>
        CellCall<CC_ElementOpReq>(MsgId.CcElementOpration, m => (m.ElementId, m.OpType, m.ItemId, m.UseAll) = (elementId, operation, itemId, useAll));
}
