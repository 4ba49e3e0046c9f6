/*
 * Sends the fashion requests and keeps a model of the avatar's dresses up to date from pushes.
 * RegisterDressMsg has to run first: it creates the model, which the handlers use without a null
 * check. Handlers change the model before they raise their event, so listeners can read the new
 * state from FashionDressData.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Fashion. No request has a reply: what comes of it arrives as a push.</summary>
public partial class Avatar
{
    FashionDressMgr? m_FashionDressData;

    /// <summary>Every player has it, no monster.</summary>
    public FashionDressMgr? FashionDressData => m_FashionDressData;

    public void DoFashionDressActive(int dressId) => CellCall<CC_FashionDressActiveReq>(MsgId.CcFashionDressActive, m => m.DressId = dressId);

    public void DoFashionDressOn(int dressId) => CellCall<CC_FashionDressOnReq>(MsgId.CcFashionDressOn, m => m.DressId = dressId);

    public void DoFashionDressOff(int dressId) => CellCall<CC_FashionDressOffReq>(MsgId.CcFashionDressOff, m => m.DressId = dressId);

    void RegisterDressMsg()
    {
        m_FashionDressData = new();
        // Binds to the model that exists at this moment, so the line above has to come first. If
        // the field were given another model later, Resetting would still reset this one.
        Resetting += m_FashionDressData.Reset;
        On<CC_FashionDressAllInfoSync>(MsgId.CcFashionDressAllInfo, HandleFashionDressAllInfoSync);
        On<CC_FashionDressChangeSync>(MsgId.CcFashionDressChange, HandleFashionDressChangeSync);
        On<CC_FashionDressOnRoleChanegSync>(MsgId.CcFashionDressOnRoleChange, HandleFashionDressOnRoleChangeSync);
        On<CC_FashionDressLastMountSync>(MsgId.CcFashionDressLastMount, HandleFashionDressLastMountSync);
    }

    void HandleFashionDressAllInfoSync(CC_FashionDressAllInfoSync push)
    {
        m_FashionDressData!.SetAllFashionDressData(push);
        m_FashionDressData.LastMountId = push.LastMountId;
        Raise(EntityEventType.FashionDressAllInfo);
    }

    void HandleFashionDressChangeSync(CC_FashionDressChangeSync push)
    {
        m_FashionDressData!.AddDressToFashionDress(push.PartType, push.ChangeDress);
        Raise(EntityEventType.FashionDressChangeInfo);
    }

    void HandleFashionDressOnRoleChangeSync(CC_FashionDressOnRoleChanegSync push)
    {
        // The pieces are applied one by one and announced once: a push with three pieces gives one
        // event, and an empty one gives an event as well.
        foreach (var worn in push.ChangeDress)
            m_FashionDressData!.ChangeFashionDressOnRoleInfo(worn);
        Raise(EntityEventType.FashionDressRoleInfo);
    }

    /// <summary>
    /// Raises no event, so whoever needs the last mount has to read it from the model.
    /// </summary>
    void HandleFashionDressLastMountSync(CC_FashionDressLastMountSync push) => m_FashionDressData!.LastMountId = push.LastMountId;
}
