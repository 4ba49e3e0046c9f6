/*
 * Sends what the player asks about homes: visits, furniture, houses, plants, follows, halidoms and
 * presents. The methods fill one message, send it by BaseRPC and return at once, with no check of
 * their arguments and no change to the stored homes. Results come later, to the handlers that
 * RegisterHomeMsg ties to ids such as CbHomeLevelUp, or as pushes. The four furniture edits share
 * EditFurniture, which adds the kind of edit and the land type.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>What the player asks about homes.</summary>
public partial class Gate
{
    /// <summary>
    /// The message always gets a vector: a null assignPos becomes a new Vector3, so the server sees
    /// the same as for a caller that passes a default one.
    /// </summary>
    public void EnterHomeLand(long ownGuid, int landType, ZqChangeSceneExtenType exType, long followGuid, Vector3? assignPos) =>
        BaseRPC<CB_EnterHomeLandReq>(MsgId.CbEnterHomeLand, m =>
            (m.HomeOwner, m.LandType, m.ExtenType, m.FllowGuid, m.AssionPos) = (ownGuid, landType, exType, followGuid, assignPos ?? new Vector3()));

    /// <summary>
    /// Decides which furniture pushes count afterwards, because the reply replaces m_HomeLandInfo
    /// and pushes for other lands are ignored.
    /// </summary>
    public void GetHomeLandInfo(long ownGuid, int landType) =>
        BaseRPC<CB_GetHomeLandInfoReq>(MsgId.CbGetHomeLandInfo, m => (m.OwnGuid, m.HomeLandType) = (ownGuid, landType));

    /// <summary>
    /// A move shows in the stored land only when the furniture push arrives. Here pos may be null
    /// and is handed over as it is, without a clone.
    /// </summary>
    public void HomeLandEditFurniture(int landType, long guid, Vector3? pos, float angle, long fatherGuid) =>
        EditFurniture(EditKind.Move, landType, m => (m.FurnitureGuid, m.Postion, m.Angle, m.FatherGuid) = (guid, pos, angle, fatherGuid));

    /// <summary>
    /// clientIndex identifies the piece while it has no guid. It comes back in
    /// EditorHomeItemFailure after a refusal, or in FurnitureInfo.m_ClientIndex once the piece
    /// exists.
    /// </summary>
    public void HomeLandAddFurniture(int landType, int clientIndex, int furnitureId, Vector3? pos, float angle, long fatherGuid) =>
        EditFurniture(EditKind.Add, landType, m =>
            (m.FurnitureId, m.Postion, m.Angle, m.FatherGuid, m.ClientIndex) = (furnitureId, pos, angle, fatherGuid, clientIndex));

    /// <summary>
    /// Fills in only the guid and the new furniture id; the message says nothing of place, angle or
    /// father.
    /// </summary>
    public void HomeLandReplaceFurniture(int landType, long guid, int furnitureId) =>
        EditFurniture(EditKind.Replace, landType, m => (m.FurnitureGuid, m.FurnitureId) = (guid, furnitureId));

    public void HomeLandDelFurniture(int landType, long guid) => EditFurniture(EditKind.Delete, landType, m => m.FurnitureGuid = guid);

    /// <summary>
    /// Not an edit: it has its own message and needs no land type, only the guid of the piece.
    /// </summary>
    public void HomeLandUseFurniture(long furnitureGuid, bool isUse) =>
        BaseRPC<CB_UseHomeFurnitureReq>(MsgId.CbUseFurniture, m => (m.FurnitureGuid, m.Use) = (furnitureGuid, isUse));

    public void GetHomeCommunityInfo() => BaseRPC(MsgId.CbGetHomeCommunityInfo, BuildMsg<CB_GetHomeCommunityInfoReq>());

    /// <summary>
    /// The guid decides where the reply lands: PlayerEntityID fills m_SelfHome, any other
    /// m_VisitHome. Ask with the own guid first, since pushes for the warehouse and halidoms are
    /// dropped until then.
    /// </summary>
    public void GetHomeBaseInfo(long guid) => BaseRPC<CB_GetHomeBaseInfoReq>(MsgId.CbGetHomeBaseInfo, m => m.Askguid = guid);

    /// <summary>
    /// houseIndex is the place in the street's list, counted from 0, and not the HouseNumber. The
    /// first house has index 0 even if its door says 12.
    /// </summary>
    public void DoBuyNewHouse(int communityNumber, int streetNumber, int houseIndex) => BaseRPC<CB_BuyCommunityHouseReq>(MsgId.CbBuyCommunityHouse, m =>
        (m.Communitynumber, m.Streetnumber, m.Houseindex) = (communityNumber, streetNumber, houseIndex));

    public void DoBuyNewHome() => BaseRPC(MsgId.CbBuyNewHome, BuildMsg<CB_BuyNewHomeReq>());

    public void DoGetCommunityHouseInfo(int communityNumber, int streetNumber, int houseIndex) =>
        BaseRPC<CB_GetCommunityHouseInfoReq>(MsgId.CbGetCommunityHouseInfo, m =>
            (m.CommunityNumber, m.StreetNumber, m.HouseIndex) = (communityNumber, streetNumber, houseIndex));

    /// <summary>
    /// The stored description changes only when the reply comes, so a refused text never shows up
    /// in m_SelfHome.
    /// </summary>
    public void DoHomeChangeDescription(string description) =>
        BaseRPC<CB_HomeChangeDescriptionReq>(MsgId.CbHomeChangeDescription, m => m.Description = description);

    public void DoHomeChangeLocationAddress(string locationAddress) =>
        BaseRPC<CB_HomeChangeLocationAddressReq>(MsgId.CbHomeChangeLocationAddress, m => m.LocationAddress = locationAddress);

    public void DoHomeChangeToTitleDeed() => BaseRPC(MsgId.CbHomeChangeToTitleDeed, BuildMsg<CB_HomeChangeToTitleDeedReq>());

    public void DoHomeFurnitureDCompose(int composeId, bool isQuick) =>
        BaseRPC<CB_HomeFurnitureComposeReq>(MsgId.CbHomeFurnitureCompose, m => (m.Composeid, m.IsQuick) = (composeId, isQuick));

    public void DoHomeFurnitureFastBuy(int fntId) => BaseRPC<CB_HomeFastBuyFurnitureReq>(MsgId.CbHomeFastBuyFurniture, m => m.FurnitureId = fntId);

    public void DoHomeLevelUp() => BaseRPC(MsgId.CbHomeLevelUp, BuildMsg<CB_HomeLevelUpReq>());

    /// <summary>
    /// The plant is named through the piece that holds it, so furnitureGuid must be that of a
    /// placed piece, not a furniture id.
    /// </summary>
    public void DoHomelandPlant(int landType, long furnitureGuid, int plantUid) =>
        BaseRPC<CB_HomeLandPlantReq>(MsgId.CbHomeLandPlant, m => (m.HomelandType, m.Furnitureguid, m.Plantuid) = (landType, furnitureGuid, plantUid));

    public void DoHomelandPickPlant(int landType, long furnitureGuid) =>
        BaseRPC<CB_HomeLandPickPlantReq>(MsgId.CbHomeLandPickPlant, m => (m.HomelandType, m.Furnitureguid) = (landType, furnitureGuid));

    public void DoHomelandPlantShorten(int landType, long furnitureGuid, int itemId) =>
        BaseRPC<CB_HomePlantShortenReq>(MsgId.CbHomePlantShorten, m => (m.HomelandType, m.FurnitureGuid, m.ItemId) = (landType, furnitureGuid, itemId));

    /// <summary>
    /// One message serves both ways: attent true follows the target and false unfollows it. The
    /// reply repeats the flag, and the handler goes by that.
    /// </summary>
    public void DoHomeAddAttent(long guid, bool attent) => BaseRPC<CB_HomeAddAttentReq>(MsgId.CbHomeAddAttent, m => (m.TargetGuid, m.Attent) = (guid, attent));

    /// <summary>
    /// As with the other halidom requests, sending changes nothing in the warehouse;
    /// HandleHalidomInfoChangeSync does that when a push brings the new record.
    /// </summary>
    public void DoHalidomImprove(long halidonGuid) => BaseRPC<CB_HalidomImproveReq>(MsgId.CbHalidomImprove, m => m.HalidomGuid = halidonGuid);

    public void DoHalidomFuse(long halidomGuid, int crystalId) =>
        BaseRPC<CB_HalidomFuseReq>(MsgId.CbHalidomFuse, m => (m.HalidomGuid, m.BloodCrystalId) = (halidomGuid, crystalId));

    public void DoHalidomEquipOn(long halidomGuid) => BaseRPC<CB_HalidomEquipOnReq>(MsgId.CbHalidomEquipOn, m => m.HalidomGuid = halidomGuid);

    public void DoHalidomEquipOff(long halidomGuid) => BaseRPC<CB_HalidomEquipOffReq>(MsgId.CbHalidomEquipOff, m => m.HalidomGuid = halidomGuid);

    public void DoHomePresent(long targetGuid, int itemId, int itemNum) =>
        BaseRPC<CB_HomePresentReq>(MsgId.CbHomePresent, m => (m.TargetGuid, m.ItemId, m.ItemNum) = (targetGuid, itemId, itemNum));

    /// <summary>
    /// Kind and land type are written after fill has run, so a fill cannot override them and need
    /// not set them. HomeLandDelFurniture(2, 50) thus sends Delete, land type 2 and guid 50.
    /// </summary>
    void EditFurniture(int kind, int landType, Action<CB_HomeLandEditFurnitureReq> fill)
    {
        var request = BuildMsg(fill);
        (request.Anslysis, request.HomeLandType) = (kind, landType);
        BaseRPC(MsgId.CbHomeLandFurnitureEdit, request);
    }
}
