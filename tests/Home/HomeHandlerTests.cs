/*
 * Feeds server messages straight into the client's dispatcher and checks both the events they
 * raise and the state they leave in the models. The tests share one Gate instance, so the
 * constructor resets it, sends four replies that build a known starting state and empties the
 * notes; Dispose unhooks the listener and resets again. The theory compares the notes with a table
 * of expected texts, while the facts look into the models. Messages are handled within the call
 * that hands them over, so nothing here has to wait for an answer.
 */
using Google.Protobuf;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Homes;

/// <summary>What replies and pushes do to the models of homes and custom scenes, and what scripts hear of it.</summary>
public sealed class HomeHandlerTests : IDisposable
{
    const long Self = 11, Other = 12;

    static readonly Gate _gate = Gate.Instance;

    /// <summary>
    /// Field initializers run before the constructor's body, so the events of the setup are heard
    /// too.
    /// </summary>
    readonly HeardEvents _events = new();

    /// <summary>The own home, its land with piece 1, an empty town and unit 1 are known.</summary>
    public HomeHandlerTests()
    {
        // The instance outlives a test, so homes, land or units of an earlier one could still be
        // in it.
        _gate.Reset();
        // The id decides whether a home that arrives is the own one or a visited one, so it must
        // be known before the replies come.
        _gate.SetPlayerEntityId(Self);
        Receive(CbGetHomeBaseInfo, new CB_GetHomeBaseInfoResp { Ownerguid = Self });
        // Owner and land type matter later: a furniture sync for Other, or for land type 2, must
        // go unheard.
        Receive(CbGetHomeLandInfo, new BC_GetHomeLandInfoResp { OwnGuid = Self, HomeLandType = 1, Furnitures = { Piece(1) } });
        Receive(CbGetHomeCommunityInfo, new CB_GetHomeCommunityInfoResp());
        // The X of 3 shows later whether a change that names no position leaves the old one alone.
        Receive(CbGetCustomUnits, new BC_GetCustomUnitsResp { CustomUnits = { new PbCustomSceneUnit { Guid = 1, Positon = new() { X = 3 } } } });
        // Take also clears the notes, so what a test hears afterwards is its own doing.
        Assert.Equal("GetHomeBaseInfo* 11 False, CreateHomeItems* HomeLandInfo, UpdateCommunitiesInfo*, EditCustomSync* CustomSceneUnit", _events.Take());
    }

    /// <summary>
    /// Message id, message and the text that HeardEvents.Take must give. An empty text means that
    /// the message passes in silence. A failed edit with Anslysis 1 reports its client index before
    /// the error, while one with another value brings the error alone. Deletions name what the
    /// models held: Sync lists pieces 1 and 2, but just piece 1 is known, so the text is
    /// "DeleteHomeItems* 1"; likewise units 2 and 1 give "EditCustomRegain* 1".
    /// </summary>
    public static TheoryData<MsgId, IMessage, string> Messages => new()
    {
        { CbGetHomeLandInfo, new BC_GetHomeLandInfoResp { Ret = 3 }, "error 3" },
        { CbHomeLandFurnitureEdit, new BC_HomeLandEditFurnitureResp { Anslysis = 1 }, "" },
        { CbHomeLandFurnitureEdit, new BC_HomeLandEditFurnitureResp { Ret = 5, Anslysis = 1, ClientIndex = 9 }, "EditorHomeItemFailure* 9, error 5" },
        { CbHomeLandFurnitureEdit, new BC_HomeLandEditFurnitureResp { Ret = 5, Anslysis = 2 }, "error 5" },
        { CbHomeLandFurnitureSync, Sync(Self, 1, false), "EditorHomeItems* FurnitureInfo, ChangeHomeItems* FurnitureInfo" },
        { CbHomeLandFurnitureSync, Sync(Self, 1, true), "DeleteHomeItems* 1" },
        { CbHomeLandFurnitureSync, Sync(Other, 1, false), "" },
        { CbHomeLandFurnitureSync, Sync(Self, 2, false), "" },
        { CbEnterHomeLand, new CB_EnterHomeLandResp { Ret = 4 }, "error 4" },
        { CbBuyCommunityHouse, new CB_BuyCommunityHouseResp { Ret = -1 }, "BuyHouse*" },
        { CbSendCommunityHouseChange, new CB_CommunityHouseChangeSync { Communitynumber = 1, Streetnumber = 2, Houseindex = 3, Ownerguid = 4 },
            "ChangeHouseOwner* 1 2 3 4" },
        { CbGetHomeBaseInfo, new CB_GetHomeBaseInfoResp { Ret = 2, Ownerguid = Other, ShowEnterinfo = true }, "GetHomeBaseInfo* 12 True" },
        { CbGetCommunityHouseInfo, new CB_GetCommunityHouseInfoResp { HomeUid = 1, OwnerName = "Finn", FurnitureCount = 2, Charm = 3, Prosperity = 4 },
            "BhvGetCommunityHouseInfo* 1 Finn 2 3 4" },
        { CbHomeChangeToTitleDeed, new CB_HomeChangeToTitleDeedResp(), "ChangeToTitleDeed*" },
        { CbHomeFurnitureCompose, new CB_HomeFurnitureComposeResp(), "FurnitureComposeResult*" },
        { CbHomeWarehouseChange, new CB_HomeWarehouseChangeSync { Furnitureid = 7 }, "WarehouseChange* 7" },
        { CbHomeLevelUp, new CC_OperateResultResp(), "LevelUp*" },
        { CbHomeLandPlant, new CC_OperateResultResp { Ret = 6 }, "error 6" },
        { CbHomeLandPickPlant, new CC_OperateResultResp { Ret = 6 }, "error 6" },
        { CbHomeAddAttent, new CB_HomeAddAttentResp { Attent = true }, "" },
        { BcHalidomInfoChange, new BC_HalidomInfoChangeSync(), "" },
        { BcHalidomInfoChange, new BC_HalidomInfoChangeSync { Halidom = new() { HalidomGuid = 7, OnEquip = true, ImproveLevel = 2, FurnitureId = 300 } },
            "HalidomInfoChangeSync* 7 True 2 300" },
        { CbHomeChangeLocationAddress, new BC_HomeChangeLocationAddressResp { LocationAddress = "Reef" }, "HomeChangeLocationAddress* Reef" },
        { CbHomeFastBuyFurniture, new NoneResp(), "HomeFastBuyFurniture*" },
        { CbCustomSceneEditUnit, new BC_CustomSceneEditUnitResp { Ret = 5, Anslysis = 1, ClientIndex = 9 }, "EditCustomFailure* 9, error 5" },
        { CbCustomSceneEditUnit, new BC_CustomSceneEditUnitResp { Ret = 5, Anslysis = 3 }, "error 5" },
        { BcCustomUnitsChangedSync, new BC_CustomUnitsChangedSync { IsDel = true,
            CustomUnits = { new PbCustomSceneUnit { Guid = 2 }, new PbCustomSceneUnit { Guid = 1 } } }, "EditCustomRegain* 1" },
        { BcCustomScenePartSpaceSync, new BC_CustomSceneUnitPartSpaceSync(), "CuntomPartSpaceSync*" },
        { CbGetPublishCustomSceneList, new CB_GetPublishCustomSceneListResp { CustomSceneViewDatas = { new PbCustomSceneViewInfo() } },
            "GetAllCustomList* [1] SelfCustomSceneData" },
        { CbGetSelfCustomSceneViewData, new BC_GetSelfCustomSceneViewDataResp { PublishSceneId = 1, PublishEndTime = 2, PlayerEnterCount = 3,
            RealTotalIncome = 4, CommonChipCount = 5 }, "GetSelfCustomInfo* [0] 1 2 3 4 5" },
        { CbCustomSceneSceneSync, new CB_CustomSceneSceneSync { CustomScenes = { new PbCustomSceneInfo() } }, "GetSelfCustomInfo* [1] 0 0 0 0" },
        { BcCustomSceneEnterCountSync, new BC_SelfCustomSceneEnterCountSync(), "EventEnterCustomCount* SelfCustomSceneData" },
        { CcGetCustomTriggers, new CC_GetCustomTriggerResp { CustomTriggers = { new PbCustomTriggerUnit() } }, "EditCustomTrigger* [1]" },
        { CbCustomSceneBuyRandomUnitItem, new BC_BuyCustomSceneRandomUnitResp(), "RandUnitItemResp* [0]" },
        { BcCustomSceneUnitItemSync, new BC_CustomSceneUnitItemSync(), "BuyUnitItemSync*" },
        { BcCustomSceneUpgradeUnit, new BC_CustomSceneUpGradeUnitResp { UnitId = 12, NewQlty = 3 }, "BuyUnitItemResp* 3 12" },
        { BcCustomSceneUpgradeUnit, new BC_CustomSceneUpGradeUnitResp { Ret = 8, UnitId = 12 }, "error 8" },
        { CcCustomSceneScoreSync, new CC_CustomSceneScoreSync { TotalScore = 1, AddScore = 2, MaxScore = 3 }, "CustomScoreSync* 1 2 3" },
    };

    public void Dispose()
    {
        // The listener hangs on a singleton and a static event, which would go on calling it after
        // the test.
        _events.Dispose();
        _gate.Reset();
    }

    /// <summary>
    /// The rows are read when the test runs and not at discovery. xUnit makes a new instance of the
    /// class for a row, so a row that deletes piece 1 does not disturb the next one.
    /// </summary>
    [Theory]
    [MemberData(nameof(Messages), DisableDiscoveryEnumeration = true)]
    public void Scripts_hear(MsgId id, IMessage message, string heard)
    {
        Receive(id, message);
        Assert.Equal(heard, _events.Take());
    }

    /// <summary>
    /// Stacks of the same furniture add up, whereas of two presents from the same player the later
    /// one counts.
    /// </summary>
    [Fact]
    public void A_home_takes_what_is_listed_twice_and_its_warehouse_follows_the_pushes()
    {
        static PbSimpleFurnitureInfo Stack(int id, int count) => new() { Furnitureid = id, Count = count };
        // The guid of the giver is the same for both calls, so they compete for one entry.
        static PbHomePresentInfo Present(int count) =>
            new() { RoleData = new() { Guid = Other }, PresentDict = { new PbHomePresentDict { ItemId = 1, ItemNum = count } } };

        // Furniture 7 comes as 2 and 3 and must end as 5, listed after furniture 3 although it was
        // sent first. The present without RoleData has no giver and must be left out.
        Receive(CbGetHomeBaseInfo, new CB_GetHomeBaseInfoResp
        {
            Ownerguid = Self,
            WareHouse = new()
            {
                Furnitures = { Stack(7, 2), Stack(3, 3), Stack(7, 3) },
                Halidoms = { new PbHalidomInfo { HalidomGuid = 1, FurnitureId = 51, SkillList = { 1 } } }
            },
            PresentData = { Present(1), new PbHomePresentInfo(), Present(4) },
        });
        // Another owner's home goes to m_VisitHome and must not replace the own one.
        Receive(CbGetHomeBaseInfo, new CB_GetHomeBaseInfoResp { Ownerguid = Other });
        var home = _gate.m_SelfHome!;
        Assert.Equal((Self, Other), (home.m_OwnerGuid, _gate.m_VisitHome!.m_OwnerGuid));
        Assert.Equal([(3, 3), (7, 5)], home.Warehouse.m_WarehouseData.Select(stack => (stack.Key, stack.Value.FurnitureCount)));
        // The second present has 4 of item 1. A sum would be 5, and the first one alone would be
        // 1.
        Assert.Equal(4, Assert.Single(home.m_PresentData).Value.PresentDict[1]);

        // Num is the amount taken away. Taking 5 from the 3 in stock removes the stack instead of
        // leaving a negative count, and taking 2 from 5 leaves 3.
        Receive(CbHomeWarehouseChange, new CB_HomeWarehouseChangeSync { Furnitureid = 3, Num = 5 });
        Receive(CbHomeWarehouseChange, new CB_HomeWarehouseChangeSync { Furnitureid = 7, Num = 2 });
        // A known relic takes over the new level and skills but keeps its furniture id, so 51
        // stays although the push says 52. The skill list is replaced, not extended.
        Receive(BcHalidomInfoChange,
            new BC_HalidomInfoChangeSync { Halidom = new() { HalidomGuid = 1, FurnitureId = 52, ImproveLevel = 2, SkillList = { 3 } } });
        Assert.Equal([(7, 3)], home.Warehouse.m_WarehouseData.Select(stack => (stack.Key, stack.Value.FurnitureCount)));
        var halidom = home.Warehouse.m_HalidomData[1];
        Assert.Equal((51, 2, 3), (halidom.m_FurnitureId, halidom.ImproveLevel, halidom.SkillList.Single()));
    }

    [Fact]
    public void A_move_takes_a_place_and_leaves_it_alone()
    {
        // A unit cannot be edited without a place: null throws at once.
        Assert.Throws<NullReferenceException>(() => _gate.EditCustomUnit(1, null!, 0));
        // This is the model's own position object, not a copy, so a request that wrote into it
        // would shift the piece on the land.
        var place = _gate.m_HomeLandInfo!.m_Furnitures[1].m_Postion!;
        _gate.HomeLandEditFurniture(1, 1, place, 0, 0);
        _gate.HomeLandDelFurniture(1, 2);
        // Piece puts X at 2, and that must still stand after both requests.
        Assert.Equal(2, place.X);
    }

    [Fact]
    public void A_unit_is_changed_in_place_and_a_new_login_forgets_all_but_the_maxima()
    {
        var data = _gate.CustomSceneData;
        // Held from before the push, so the check below fails if the handler puts a new object in
        // its place.
        var unit = data.CustomUnits[1];
        Receive(BcCustomUnitsChangedSync, new BC_CustomUnitsChangedSync { CustomUnits = { new PbCustomSceneUnit { Guid = 1, Qlty = 2 } } });
        // The push brings Qlty 2 and no position, so X remains 3 from the setup.
        Assert.Equal((2, 3), (unit.Qlty, unit.Postion.X));

        Receive(BcCustomSceneEnterCountSync, new BC_SelfCustomSceneEnterCountSync { EnterCustomCount = 1, EnterCustomMax = 9 });
        _gate.Reset();
        // Units and the count of entries start again from nothing, but the maximum of 9 survives
        // the reset.
        Assert.Equal((0, 0, 9), (data.CustomUnits.Count, data.SelfCustomData.SelfEnterCustomCount, data.SelfCustomData.SelfEnterCustomMax));
        // Drops what was noted up to here, so that the last check covers the three pushes alone.
        _events.Take();
        // With neither home nor land known, pushes about them must be ignored without an event or
        // an exception. The same sync raises two events while the land is there.
        Receive(CbHomeLandFurnitureSync, Sync(Self, 1, false));
        Receive(CbHomeWarehouseChange, new CB_HomeWarehouseChangeSync());
        Receive(CbSendCommunityHouseChange, new CB_CommunityHouseChangeSync());
        Assert.Equal("", _events.Take());
    }

    [Fact]
    public void A_target_keeps_its_list_until_all_targets_come_anew()
    {
        static ByteString Targets(params (int Id, long[] Users)[] targets) =>
            new CC_PlayerActNormalInteractSync
            {
                InteractData =
                { targets.Select(t => new PbNormalInteractInfo { TargetId = t.Id, RoleList = { t.Users } }) }
            }.ToByteString();

        // These messages go to an entity and not to the gate, so a fresh avatar is enough.
        var avatar = new Avatar(ZqAvatarType.Player);
        avatar.ClientEntityRPC((int)CcPlayerActNormalInteract, Targets((7, [1, 2]), (9, [])));
        var users = avatar.InteractData!.RoomInteractData[7];
        // Target 7 is listed twice, and the later list wins. The events for users 1 and 4 already
        // show a count of 1, the size of the final list [3], because the lists are all filled
        // before the events go out.
        avatar.ClientEntityRPC((int)CcPlayerActNormalInteract, Targets((7, [1, 4]), (7, [3])));
        // The full update starts new lists instead of emptying the old ones, which is why users
        // still holds 3 at the end.
        avatar.ClientEntityRPC((int)CcPlayerNormalInteractSendAll, Targets());
        // Empty bytes are a valid message with default values, and this one must raise nothing.
        avatar.ClientEntityRPC((int)CcPlayerInteractStateSync, ByteString.Empty);
        Assert.Equal("HandleRoomInteract* 7 1 [2], HandleRoomInteract* 7 2 [2], HandleRoomInteract* 7 1 [1], HandleRoomInteract* 7 4 [1], "
            + "HandleRoomInteract* 7 3 [1], HandleRoomAllInteract* [0]", _events.Take());
        Assert.Equal([3], users);
    }

    static PbHomeLandFurnitureInfo Piece(long guid) => new() { Guid = guid, Postion = new() { X = 2 } };

    /// <summary>
    /// Lists two pieces although the setup knows just the first, so one message covers both a known
    /// and an unknown guid.
    /// </summary>
    static BC_HomeLandFurnitureSync Sync(long owner, int land, bool deletes) =>
        new() { OwnGuid = owner, HomeLandType = land, Delete = deletes, Furnitures = { Piece(1), Piece(2) } };

    static void Receive(MsgId id, IMessage message) => _gate.Receive(id, message);
}
