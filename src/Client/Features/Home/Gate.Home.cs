/*
 * Receives the server's answers and pushes about homes and keeps what they bring in four fields:
 * the own home, the visited one, the land on show and the map of houses. RegisterHomeMsg ties each
 * message id to its handler and has to run before any of them can be reached. Replies carry a Ret
 * that goes through Dbg.Succeeded, while pushes have none and are applied to what is already
 * loaded. Handlers generally store first and raise their event last, so that listeners read the
 * new state.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Home lands: visits, furniture, plants and presents. What changes the own home is dropped until that has been asked for.</summary>
public partial class Gate
{
    /// <summary>
    /// Null until a base info reply for PlayerEntityID arrives. Each such reply puts a new object
    /// here, so read the field afresh rather than holding on to the home.
    /// </summary>
    public HomeInfo? m_SelfHome;

    /// <summary>The last other home that was asked for.</summary>
    public HomeInfo? m_VisitHome;

    /// <summary>The land on show.</summary>
    public HomeLandInfo? m_HomeLandInfo;
    /// <summary>
    /// Null until the first community reply, and replaced as a whole by each later one.
    /// </summary>
    public HomeCommunityMgr? m_CommunityMgr;

    /// <summary>
    /// Runs through Resetting and raises no event. Afterwards the pushes that need one of these
    /// fields are dropped again until a new reply fills it.
    /// </summary>
    public void ResetHomeData() => (m_SelfHome, m_VisitHome, m_HomeLandInfo, m_CommunityMgr) = (null, null, null, null);

    /// <summary>
    /// Call it once, since each call would add ResetHomeData to Resetting again. A reply comes
    /// under the id of its request, as with CbBuyCommunityHouse, which DoBuyNewHouse sends.
    /// </summary>
    void RegisterHomeMsg()
    {
        Resetting += ResetHomeData;
        On<BC_GetHomeLandInfoResp>(MsgId.CbGetHomeLandInfo, HandleHomeLandInfo);
        On<BC_HomeLandEditFurnitureResp>(MsgId.CbHomeLandFurnitureEdit, HandleHomeLandFurnitureEdit);
        On<BC_HomeLandFurnitureSync>(MsgId.CbHomeLandFurnitureSync, HandleHomeLandFurnitureSync);
        On<CB_EnterHomeLandResp>(MsgId.CbEnterHomeLand, HandleEnterHomeLand);
        On<CB_GetHomeCommunityInfoResp>(MsgId.CbGetHomeCommunityInfo, HandleGetHomeCommunityInfo);
        On<CB_BuyCommunityHouseResp>(MsgId.CbBuyCommunityHouse, HandleBuyCommunityHouse);
        On<CB_CommunityHouseChangeSync>(MsgId.CbSendCommunityHouseChange, HandleSendCommunityHouseChange);
        On<CB_GetHomeBaseInfoResp>(MsgId.CbGetHomeBaseInfo, HandleGetHomeBaseInfo);
        On<CB_HomeBaseInfoChangeSync>(MsgId.CbSendHomeBaseInfoChange, HandleHomeBaseInfoChange);
        On<CB_GetCommunityHouseInfoResp>(MsgId.CbGetCommunityHouseInfo, HandleGetCommunityHouseInfo);
        On<CB_HomeChangeDescriptionResp>(MsgId.CbHomeChangeDescription, HandleHomeChangeDescription);
        On<CB_HomeChangeToTitleDeedResp>(MsgId.CbHomeChangeToTitleDeed, HandleHomeChangeToTitleDeed);
        On<CB_HomeFurnitureComposeResp>(MsgId.CbHomeFurnitureCompose, HandleHomeFurnitureCompose);
        On<CB_HomeWarehouseChangeSync>(MsgId.CbHomeWarehouseChange, HandleHomeWarehouseChange);
        // Three ids share CC_OperateResultResp, so the id and not the message type decides which
        // handler runs.
        On<CC_OperateResultResp>(MsgId.CbHomeLevelUp, HandleHomeLevelUp);
        On<CC_OperateResultResp>(MsgId.CbHomeLandPlant, HandleHomelandPlant);
        On<CC_OperateResultResp>(MsgId.CbHomeLandPickPlant, HandleHomelandPickPlant);
        On<CB_HomeAddAttentResp>(MsgId.CbHomeAddAttent, HandleHomeAddAttent);
        On<CB_HomeVisitedListSync>(MsgId.CbHomeSendVisitedList, HandleHomeVisitListSync);
        On<BC_HalidomInfoChangeSync>(MsgId.BcHalidomInfoChange, HandleHalidomInfoChangeSync);
        On<BC_HomeChangeLocationAddressResp>(MsgId.CbHomeChangeLocationAddress, HandleHomeChangeLocationAddress);
        On<NoneResp>(MsgId.CbHomeFastBuyFurniture, HandleHomeFastBuyFurniture);
    }

    void HandleHomeLandInfo(BC_GetHomeLandInfoResp reply)
    {
        // The field is assigned while the argument is evaluated, so it already holds the new land
        // when listeners run. After a refusal the old land stays.
        if (Dbg.Succeeded(reply.Ret))
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.CreateHomeItems, m_HomeLandInfo = HomeLandInfo.ConvertFromPbInfo(reply)!);
    }

    /// <summary>An edit that succeeds shows itself by the push of the furniture.</summary>
    void HandleHomeLandFurnitureEdit(BC_HomeLandEditFurnitureResp reply)
    {
        // A refused add has no guid to name it, so the event carries the client's own number: if
        // the add with ClientIndex 7 is refused, listeners get 7 and can take back that piece.
        if (reply is { Ret: > 0, Anslysis: EditKind.Add })
            EntityEventDispatcher.Instance.Dispatch(EntityEventType.EditorHomeItemFailure, reply.ClientIndex);
        // The result is not needed; the call is made to show a refusal.
        Dbg.Succeeded(reply.Ret);
    }

    void HandleHomeLandFurnitureSync(BC_HomeLandFurnitureSync push)
    {
        // Owner and land type must both match. With land (5, 1) on show, a push for (5, 2) is
        // dropped although the owner is the same.
        if (m_HomeLandInfo is not { } land || (land.m_OwnGuid, land.m_LandType) != (push.OwnGuid, push.HomeLandType))
            return;
        foreach (var record in push.Furnitures)
        {
            // Must be read before the assignment below, which makes the guid known in any case. A
            // guid pushed twice gives ChangeHomeItems the first time and EditorHomeItems the
            // second.
            bool isKnown = land.m_Furnitures.ContainsKey(record.Guid);
            if (!push.Delete)
            {
                // The piece is replaced and not updated, so a FurnitureInfo that somebody kept
                // from before goes stale.
                var piece = land.m_Furnitures[record.Guid] = FurnitureInfo.ConvertFromPbInfo(record)!;
                EntityEventDispatcher.Instance.Dispatch(isKnown ? EntityEventType.EditorHomeItems : EntityEventType.ChangeHomeItems, piece);
            }
            else if (isKnown)
            {
                // Listeners still find the piece.
                EntityEventDispatcher.Instance.Dispatch(EntityEventType.DeleteHomeItems, record.Guid);
                // Reached only for a known guid; deleting an unknown one does nothing and raises
                // no event.
                land.m_Furnitures.Remove(record.Guid);
            }
        }
    }

    void HandleEnterHomeLand(CB_EnterHomeLandResp reply) => Dbg.Succeeded(reply.Ret);

    void HandleGetHomeCommunityInfo(CB_GetHomeCommunityInfoResp reply)
    {
        if (!Dbg.Succeeded(reply.Ret))
            return;
        // A new manager, so that no house from an earlier reply lives on. The event waits until it
        // is filled.
        m_CommunityMgr = new HomeCommunityMgr();
        m_CommunityMgr.ConvertHomeCommunityFromPb(reply);
        Raise(EntityEventType.UpdateCommunitiesInfo);
    }

    /// <summary>
    /// Success does not touch the map; the new owner comes with the push that
    /// HandleSendCommunityHouseChange takes.
    /// </summary>
    void HandleBuyCommunityHouse(CB_BuyCommunityHouseResp reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            Raise(EntityEventType.BuyHouse);
    }

    void HandleSendCommunityHouseChange(CB_CommunityHouseChangeSync push)
    {
        if (m_CommunityMgr == null)
            return;
        m_CommunityMgr.ChangeHouseOwner(push);
        // Raised even if ChangeHouseOwner found no such house, so listeners must not count on
        // finding it in the map.
        Raise(EntityEventType.ChangeHouseOwner, push.Communitynumber, push.Streetnumber, push.Houseindex, push.Ownerguid);
    }

    /// <summary>Scripts ask often, so a refusal is not shown. The event comes after it too: they may be waiting for it.</summary>
    void HandleGetHomeBaseInfo(CB_GetHomeBaseInfoResp reply)
    {
        Dbg.Succeeded(reply.Ret, isShown: false);
        if (reply.Ret == 0)
        {
            // Filling adds to lists and to the warehouse, so a home that is already filled must
            // not be filled again: its visitors would be listed twice.
            var home = new HomeInfo();
            home.ConvertHomeInfoFromPb(reply);
            if (reply.Ownerguid == PlayerEntityID)
                m_SelfHome = home;
            else
                m_VisitHome = home;
        }
        // The event carries no Ret. After a refusal the home fields still hold what they held
        // before, so a listener has to check them.
        Raise(EntityEventType.GetHomeBaseInfo, reply.Ownerguid, reply.ShowEnterinfo);
    }

    void HandleHomeBaseInfoChange(CB_HomeBaseInfoChangeSync push)
    {
        m_SelfHome?.SetHomeInfoChange(push.Type, push.Value);
        // Raised even when m_SelfHome is null and the change was dropped, so listeners must cope
        // with a missing home.
        HomeInfo.Changed.Raise();
    }

    /// <summary>
    /// The data travels only in the event; nothing is kept here, so a listener that needs it later
    /// must store it.
    /// </summary>
    void HandleGetCommunityHouseInfo(CB_GetCommunityHouseInfoResp reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            Raise(EntityEventType.BhvGetCommunityHouseInfo, reply.HomeUid, reply.OwnerName, reply.FurnitureCount, reply.Charm, reply.Prosperity);
    }

    void HandleHomeChangeDescription(CB_HomeChangeDescriptionResp reply)
    {
        if (!Dbg.Succeeded(reply.Ret))
            return;
        // The text is taken from the reply, not from what was asked. Without m_SelfHome the
        // assignment is skipped.
        m_SelfHome?.Description = reply.Description;
        HomeInfo.Changed.Raise();
    }

    void HandleHomeChangeToTitleDeed(CB_HomeChangeToTitleDeedResp reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            Raise(EntityEventType.ChangeToTitleDeed);
    }

    void HandleHomeFurnitureCompose(CB_HomeFurnitureComposeResp reply)
    {
        if (!Dbg.Succeeded(reply.Ret))
            return;
        // Both numbers serve the hint only. The home's own values change by
        // HandleHomeBaseInfoChange.
        Dbg.ShowHintByKey("home_prosperity_grow", reply.Prosperity, reply.Homeworth);
        Raise(EntityEventType.FurnitureComposeResult);
    }

    void HandleHomeWarehouseChange(CB_HomeWarehouseChangeSync push)
    {
        // The push is a change to a stock and not the whole of it, so it has no meaning before the
        // base info has loaded the warehouse.
        if (m_SelfHome == null)
            return;
        if (push.Isadd)
            m_SelfHome.Warehouse.AddSimpleFurniture(push.Furnitureid, push.Num);
        else
            m_SelfHome.Warehouse.DelSimpleFurniture(push.Furnitureid, push.Num);
        Raise(EntityEventType.WarehouseChange, push.Furnitureid);
    }

    void HandleHomeLevelUp(CC_OperateResultResp reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            Raise(EntityEventType.LevelUp);
    }

    /// <summary>
    /// Success leaves no trace here, as the plant belongs to its piece of furniture and is read
    /// from the furniture records.
    /// </summary>
    void HandleHomelandPlant(CC_OperateResultResp reply) => Dbg.Succeeded(reply.Ret);

    void HandleHomelandPickPlant(CC_OperateResultResp reply) => Dbg.Succeeded(reply.Ret);

    void HandleHomeAddAttent(CB_HomeAddAttentResp reply)
    {
        // Succeeded stands first so that a refusal is handled even without a loaded home. If the
        // home or the role is missing, neither hint nor event follows.
        if (!Dbg.Succeeded(reply.Ret) || m_SelfHome?.AttentList is not { } followed || reply.Adddata is not { } role)
            return;
        // The role in the reply is a new object, so the entry to drop is found by guid. If none
        // matches, the list stays as it is, but the hint and the event still come.
        if (reply.Attent)
            followed.Add(SimpleHomeRoleInfo.From(role));
        else if (followed.Find(known => known.RoleGuid == role.Guid) is { } first)
            followed.Remove(first);
        // Both strings are keys for the hint lookup, so they must not be reworded here.
        Dbg.ShowHintByKey(reply.Attent ? "关注成功" : "取消关注成功");
        Raise(EntityEventType.HomeAddAttent);
    }

    void HandleHomeVisitListSync(CB_HomeVisitedListSync push)
    {
        // The push brings the complete list. It is refilled in place, so whoever holds VisitedList
        // sees the new visitors.
        m_SelfHome?.VisitedList.Clear();
        m_SelfHome?.VisitedList.AddRange(push.Visitedlist.Select(SimpleHomeRoleInfo.From));
        HomeInfo.Changed.Raise();
    }

    void HandleHalidomInfoChangeSync(BC_HalidomInfoChangeSync push)
    {
        if (m_SelfHome == null || push.Halidom is not { } halidom)
            return;
        m_SelfHome.Warehouse.UpdateHalidomInfoChange(halidom);
        Raise(EntityEventType.HalidomInfoChangeSync, halidom.HalidomGuid, halidom.OnEquip, halidom.ImproveLevel, halidom.FurnitureId);
    }

    void HandleHomeChangeLocationAddress(BC_HomeChangeLocationAddressResp reply)
    {
        // Without a loaded home the event is dropped too, unlike the description, whose Changed
        // signal is raised regardless.
        if (!Dbg.Succeeded(reply.Ret) || m_SelfHome == null)
            return;
        m_SelfHome.LocationAddress = reply.LocationAddress;
        Raise(EntityEventType.HomeChangeLocationAddress, reply.LocationAddress);
    }

    /// <summary>
    /// Puts nothing into the warehouse; stock changes come through HandleHomeWarehouseChange.
    /// </summary>
    void HandleHomeFastBuyFurniture(NoneResp reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            Raise(EntityEventType.HomeFastBuyFurniture);
    }
}
