/*
 * Plays through what the server allows and refuses at homes, in community houses and in scenes
 * that players build, by sending requests as an owner and a guest and comparing result codes. The
 * constructor gives the owner a home and leaves the guest without one, so a test that needs the
 * guest to have a home calls MoveIn itself. Calls within one assertion run from left to right on
 * the same world, and later ones count on what earlier ones changed, so their order is part of the
 * scenario. The tests also read server state and what the other client hears.
 */
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using static Oxnyl.Server.HomeError;
using static Oxnyl.Tests.Homes.Resident;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Homes;

/// <summary>Who may do what at homes and in custom scenes.</summary>
public sealed class HomeServerTests : ServerFixture
{
    /// <summary>
    /// These are ids of different kinds: Lily is an item, Hollow a scene, and the last three are
    /// units of a custom scene. The number 360001 therefore means an item here, but a scene in the
    /// test of plain scene changes.
    /// </summary>
    const int Lily = 360001, Hollow = 361001, Clownfish = 1, Turtle = 3, Octopus = 6;

    readonly Resident _owner, _guest;

    public HomeServerTests()
        : base(new() { StoppedAt = DateTimeOffset.UnixEpoch.AddYears(57), Seed = 1 }) =>
        (_owner, _guest) = (Keep(new Resident(Server, "owner")).MoveIn(), Keep(new Resident(Server, "guest")));

    [Fact]
    public void Only_the_owner_edits_and_only_where_there_is_room()
    {
        // The table at 0 and the stool at 3 decide the refusals below: x 0.5 runs into the table,
        // while x -4 is free, so that a second table fails there only because the store has none
        // left.
        long table = _owner.Place(Table, 0, 0), stool = _owner.Place(Stool, 3, 0);
        // The guest gets a home of his own first, so NotAtHome shows that it matters where he
        // stands and not whether he owns one.
        _guest.MoveIn().Visit(_owner.Guid);
        Assert.Equal(
            [NotAtHome, NotAtHome, NoRoomThere, OffPlot, OffPlot, NotInStore, NoRoomThere, NoSuchPiece, NoSuchPiece],
            new[]
            {
                _guest.Edit(Delete, guid: table), _guest.Edit(Add, Stool, x: -4), _owner.Edit(Add, Stool, x: 0.5f), _owner.Edit(Add, Stool, x: 7.4f),
                _owner.Edit(Add, Stool, x: float.NaN), _owner.Edit(Add, Table, x: -4), _owner.Edit(Add, Stool, father: table), _owner.Edit(Move, guid: 5),
                _owner.Edit(9, guid: table),
            }.Select(ret => (HomeError)ret));

        // Without an x the move aims at 0, where the table stands. The refused move must leave the
        // stool at 3.
        Assert.Equal((int)NoRoomThere, _owner.Edit(Move, guid: stool));
        Assert.Equal(3, _owner.Home.Find(stool)!.At.X);
        // A guest who asks about the home sees himself among its visitors but nothing of what the
        // owner keeps in store.
        _guest.Ask(CbGetHomeBaseInfo, new CB_GetHomeBaseInfoReq { Askguid = _owner.Guid });
        var seen = _guest.Heard.One<CB_GetHomeBaseInfoResp>(CbGetHomeBaseInfo);
        Assert.Equal((0, _guest.Guid), (seen.WareHouse.Furnitures.Count, seen.Visitedlist.Single().Guid));
    }

    [Fact]
    public void What_stands_on_a_table_goes_with_it_and_no_piece_is_lost_or_doubled()
    {
        int worth = _owner.Home.Worth;
        // The lamp is asked for at 5, 5 but has the table as father. After the table has moved to
        // 2 the lamp is reported at X 2, so a piece with a father stands where its father does and
        // not where the request put it.
        long table = _owner.Place(Table, 0, 0), lamp = _owner.Place(Lamp, 5, 5, father: table), stool = _owner.Place(Stool, -4, 0);
        Assert.Equal(0, _owner.Edit(Move, guid: table, x: 2));
        var moved = _owner.Heard.One<BC_HomeLandFurnitureSync>(CbHomeLandFurnitureSync).Furnitures;
        Assert.Equal((lamp, 2, table), (moved[0].ChildGuids.Single(), moved[1].Postion.X, moved[1].FatherGuid));
        // The table cannot be replaced while it carries the lamp, but it can be deleted, and then
        // the lamp goes with it. Only the bench that took the stool's place is left, and the worth
        // is what it was before anything was placed.
        Assert.Equal(((int)PieceInUse, 0), (_owner.Edit(Replace, Bench, table), _owner.Edit(Replace, Bench, stool)));
        Assert.Equal(0, _owner.Edit(Delete, guid: table));
        Assert.Equal((Bench, worth), (_owner.Home.Pieces.Single().Row.UID, _owner.Home.Worth));
    }

    [Fact]
    public void A_plant_is_picked_once_when_it_is_ripe_and_given_once()
    {
        long planter = _owner.Place(Planter, 0, 0);
        int Plant(Resident who) => who.Ask(CbHomeLandPlant, new CB_HomeLandPlantReq { HomelandType = 1, Furnitureguid = planter, Plantuid = 1 });
        int Pick(Resident who) => who.Ask(CbHomeLandPickPlant, new CB_HomeLandPickPlantReq { HomelandType = 1, Furnitureguid = planter });
        int Give(long to, int count) => _owner.Ask(CbHomePresent, new CB_HomePresentReq { TargetGuid = to, ItemId = Lily, ItemNum = count });

        // While something grows, the planter can neither be planted again nor be deleted, and the
        // plant cannot be picked before its time.
        Assert.Equal([0, (int)PieceInUse, (int)PieceInUse, (int)NotRipe], [Plant(_owner), Plant(_owner), _owner.Edit(Delete, guid: planter), Pick(_owner)]);
        World.Hurry(TimeSpan.FromMinutes(1), TimeSpan.FromMinutes(1));
        // The guest never came to this home, so the planter does not exist for him even though the
        // plant is ripe. He tries before the owner picks, as afterwards there would be nothing to
        // refuse him.
        Assert.Equal([(int)NoSuchPiece, 0, (int)NothingGrows], [Pick(_guest), Pick(_owner), Pick(_owner)]);

        // The receiver must be someone else with a home, which the guest lacks here, so one of the
        // world's own inhabitants is taken.
        var finn = World.Roles.Inhabitants[0];
        int charm = finn.Of<Home>().Charm;
        Assert.Equal([(int)NoHome, (int)NotOneself, (int)GameError.WrongAmount, 0],
            [Give(_guest.Guid, 1), Give(_owner.Guid, 1), Give(finn.Guid, -1), Give(finn.Guid, 2)]);
        // The two lilies given above were the whole harvest, so a third is refused and the charm
        // rises by exactly 2.
        Assert.NotEqual(0, Give(finn.Guid, 1));
        Assert.Equal(charm + 2, finn.Of<Home>().Charm);
    }

    [Theory]
    [InlineData(Delete)]
    [InlineData(Replace)]
    public void A_seated_visitor_does_not_keep_the_owner_from_his_furniture(int edit)
    {
        long stool = _owner.Place(Stool, 4, 0);
        _guest.Visit(_owner.Guid);
        // The guest has to come near the stool at 4 before he may sit on it.
        _guest.WalkTo(3, 0);
        Assert.Equal(0, _guest.Ask(CbUseFurniture, new CB_UseHomeFurnitureReq { FurnitureGuid = stool, Use = true }));

        // Delete has no use for the Table id; Replace puts a table where the stool was. Either way
        // the seat is given up, and the one piece that the guest is told of has no users left.
        Assert.Equal(0, _owner.Edit(edit, Table, stool));

        Assert.Empty(_guest.Client.Settle().One<BC_HomeLandFurnitureSync>(CbHomeLandFurnitureSync).Furnitures.Single().UsingRoleGuids);
    }

    [Fact]
    public void A_seat_and_a_dance_need_nearness_and_end_when_one_walks_off_or_leaves()
    {
        long stool = _owner.Place(Stool, 6, 0);
        _guest.Visit(_owner.Guid);
        int Sit(Resident who) => who.Ask(CbUseFurniture, new CB_UseHomeFurnitureReq { FurnitureGuid = stool, Use = true });
        List<CC_PlayerInteractStateSync> States(Heard heard) => heard.All<CC_PlayerInteractStateSync>(CcPlayerInteractStateSync);

        // From where a visitor enters, the stool at 6 is out of reach; from 5 it is near enough.
        // The stool has one seat, so the owner is refused although he stands beside it too.
        Assert.Equal((int)TooFar, Sit(_guest));
        _guest.WalkTo(5, 0);
        _owner.WalkTo(5, 1);
        Assert.Equal((0, (int)NoSeat), (Sit(_guest), Sit(_owner)));

        Assert.Equal(0, _owner.Ask(CcPlayerAskInteract, new CC_PlayerAskInteractReq { Targetguid = _guest.Guid, Interactid = 1 }));
        // The owner answers the question that he asked himself, which must not start the dance.
        // Only the answer of the guest does.
        _owner.Ask(CcPlayerAnswerInteract, new CC_PlayerAnswerInteractReq());
        Assert.Empty(States(_owner.Heard));
        _guest.Ask(CcPlayerAnswerInteract, new CC_PlayerAnswerInteractReq());
        // The first state, with 0, ends the guest's sitting; the two with 1 carry the id of the
        // dance, one for each dancer. The stool must then be free again.
        Assert.Equal([0, 1, 1], States(_guest.Heard).Select(state => state.Info.Extraparam1));
        Assert.Empty(_owner.Home.Find(stool)!.Users);

        // Collecting the messages here clears away the start of the dance, so that only the two
        // ends caused by the guest's leaving are counted below.
        _owner.Client.Settle();
        _guest.Client.Travel(1001);
        Assert.Equal([PlayerInteractState.InteractStateEnd, PlayerInteractState.InteractStateEnd], States(_owner.Client.Settle()).Select(state => state.State));
    }

    /// <summary>
    /// One crop more than CropCount is reckoned in. With a CropCount of 5 and a sale price of 5,
    /// the plant must cost at least 30. The lower bound of 0 also rules out negative sale prices.
    /// </summary>
    [Fact]
    public void No_harvest_sells_for_more_than_its_plant_has_cost() => Assert.All(World.Tables.Rows<Client.Config_Plant>(), plant =>
        Assert.InRange((plant.CropCount + 1) * World.Tables.Row<Client.Config_Props>(plant.Crop)!.SalePrice, 0, plant.Price));

    [Fact]
    public void A_visitor_cannot_run_wild_pester_who_shuns_him_or_take_the_last_place()
    {
        _guest.Visit(_owner.Guid);
        _owner.Client.Settle();
        // The first four runs have a direction or place that is no number or lies far outside, and
        // only the fifth is passed on. One expects a single message, so a bad run that got through
        // would fail the test, too.
        foreach (var (way, x) in new (float, float)[] { (float.NaN, 0), (1000, 0), (1, float.NaN), (1, 1e9f), (1, 3) })
            _guest.Ask(CcCharacterRun, new CharacterRunReq { Direction = new(0, 0, way), Postion = new(x, 0, 0), Run = true });
        Assert.Equal(3, _owner.Client.Settle().One<CharacterRunResp>(CcCharacterRun).Postion.X);

        _owner.Ask(CbAddBlack, new CB_AddBlackReq { Guid = _guest.Guid });
        Assert.Equal((int)SocialError.NotHeard, _guest.Ask(CcPlayerAskInteract, new CC_PlayerAskInteractReq { Targetguid = _owner.Guid, Interactid = 1 }));

        // With two places and only the guest left inside, a third player would still fit by
        // number. He is refused all the same, since the last place is kept for the owner, who then
        // returns to the same room.
        _guest.Role.Room!.Capacity = 2;
        _owner.Client.Travel(1001);
        using var third = new Resident(Server, "third");
        Assert.Equal((int)GameError.AllSeatsTaken, third.Ask(CbEnterHomeLand, new CB_EnterHomeLandReq { HomeOwner = _owner.Guid, LandType = Home.Garden }));
        _owner.Visit(_owner.Guid);
        Assert.Same(_guest.Role.Room, _owner.Role.Room);
    }

    [Fact]
    public void A_visitor_who_runs_is_seen_running_from_each_place_that_he_reports()
    {
        _guest.Visit(_owner.Guid);
        _owner.Client.Settle();
        _guest.WalkTo(3, 1);
        var seen = _owner.Client.Settle();
        // WalkTo starts a run and then reports a place. While the run lasts, the report reaches
        // the others as a run with that place, and not as a bare change of position.
        Assert.Equal((true, 3), seen.All<CharacterRunResp>(CcCharacterRun).Select(run => (run.Run, run.Postion.X)).Last());
        Assert.Empty(seen.All<CC_UpdatePostionSync>(CcPshOnUpdatePosDir));
        // This request leaves Run unset and so ends the run. The next reported place is then told
        // as a change of position.
        _guest.Ask(CcCharacterRun, new CharacterRunReq { Direction = new() { Z = 1 }, Postion = new(3, 0, 1) });
        _guest.Ask(CcUpdateVolatileData, new CC_UpdatePostionSync { Postion = new(4, 0, 1) });
        Assert.Equal(4, _owner.Client.Settle().One<CC_UpdatePostionSync>(CcPshOnUpdatePosDir).Postion.X);
    }

    [Fact]
    public void A_house_has_one_owner_and_its_deed_pays_for_the_next()
    {
        int Buy(Resident who, int index) =>
            who.Ask(CbBuyCommunityHouse, new CB_BuyCommunityHouseReq { Communitynumber = 1, Streetnumber = 2, Houseindex = index });

        // The guest is refused for want of a home, so he may move in only after this. House 6 is
        // taken from the start, and the owner's second purchase fails because he already has house
        // 0.
        Assert.Equal([(int)NoOwnHome, (int)HouseTaken, 0, (int)HasHouse], [Buy(_guest, 0), Buy(_owner, 6), Buy(_owner, 0), Buy(_owner, 1)]);
        Assert.Equal(_owner.Guid, _guest.Client.Settle().One<CB_CommunityHouseChangeSync>(CbSendCommunityHouseChange).Ownerguid);
        Assert.Equal((int)HouseTaken, Buy(_guest.MoveIn(), 0));
        // The gold is read after the first purchase. Turning the house into a deed and buying
        // house 1 leaves it unchanged, so the deed has paid, and house 0 is free for the guest.
        long gold = _owner.Role.Gold;
        Assert.Equal([0, 0, 0], [_owner.Ask(CbHomeChangeToTitleDeed, new CB_HomeChangeToTitleDeedReq()), Buy(_owner, 1), Buy(_guest, 0)]);
        Assert.Equal(gold, _owner.Role.Gold);
    }

    [Theory]
    [InlineData(360001)]
    [InlineData(361001)]
    [InlineData(363001)]
    public void No_plot_is_entered_by_a_plain_change_of_scene(int scene) =>
        Assert.NotEqual(0, _guest.Ask(CbChangeScene, new CB_ClientChangeSceneReq { SceneId = scene }));

    [Fact]
    public void A_scene_is_built_by_its_owner_published_for_a_day_and_played_for_a_fee()
    {
        int Put(Resident who, int unit, float x) =>
            who.Ask(CbCustomSceneEditUnit, new CB_CustomSceneEditUnitReq { Anslysis = Add, UnitId = unit, Pos = new() { X = x } });
        int Publish() => _owner.Ask(CbCustomScenePbulish, new CB_CustomScenePublishReq { SceneId = Hollow, IsPublish = true });
        int Catch(int target) => _guest.Ask(CcPlayerActNormalInteract, new CC_PlayerActNormalInteractReq { TargetId = target, IsUse = true });
        // The same request opens a scene for building or for play; EditModel alone tells which.
        CB_EnterCustomSceneReq Entry(bool builds) => new() { SceneId = Hollow, SceneOwner = _owner.Guid, EditModel = builds };

        _owner.Ask(CbCustomSceneUnlockScene, new CB_CustomSceneBuyReq { SceneId = Hollow });
        // Units can be placed only after entering to build, and without a guardian the scene
        // cannot be published. Both are tried before the owner goes in.
        Assert.Equal([(int)NotBuilding, (int)NoGuardian], [Put(_owner, Clownfish, 0), Publish()]);
        _owner.Go(CbEnterCustomScene, Entry(builds: true));
        // The octopus is the guardian, and a second one is refused. The turtle fails because the
        // owner has not bought it.
        Assert.Equal([0, 0, (int)OneGuardian, (int)UnitNotOwned],
            [Put(_owner, Clownfish, 5), Put(_owner, Octopus, 0), Put(_owner, Octopus, -4), Put(_owner, Turtle, -4)]);
        Assert.Equal([(int)NotOwnScene, (int)NotPublished],
            [_guest.Ask(CbEnterCustomScene, Entry(builds: true)), _guest.Ask(CbEnterCustomScene, Entry(builds: false))]);
        // The text is far too long and has a line break. What is offered below has 120 characters:
        // the a, a blank in place of the break, and 118 of the b's.
        _owner.Ask(CbCustomSceneEditSceneDesc,
            new CB_CustomSceneEditSceneDesc { SceneId = Hollow, Mode = CustomScene.Race, Desc = "a\n" + new string('b', 10_000) });
        Assert.Equal([0, (int)StillPublished], [Publish(), Put(_owner, Clownfish, -4)]);

        _guest.Ask(CbGetPublishCustomSceneList, new CB_GetPublishCustomSceneListReq { SortType = (int)ZqCustomSortType.Score, FilterSceneId = Hollow });
        var offer = _guest.Heard.One<CB_GetPublishCustomSceneListResp>(CbGetPublishCustomSceneList).CustomSceneViewDatas[0];
        Assert.Equal((_owner.Guid, 90, Octopus, "a " + new string('b', 118)), (offer.SceneOwner, offer.Score, offer.FinalUnitId, offer.Desc));

        long gold = _owner.Role.Gold;
        _guest.Go(CbEnterCustomScene, Entry(builds: false));
        Assert.Equal((gold + 100, 19_900), (_owner.Role.Gold, _guest.Role.Gold));
        // Targets are numbered in the order of placing: 1 is the clownfish at 5, too far off as
        // yet, and 2 the octopus at 0, which must wait until the other is caught.
        Assert.Equal([(int)TooFar, (int)GuardianLast], [Catch(1), Catch(2)]);
        _guest.WalkTo(3, 0);
        Assert.Equal([0, (int)NoSuchPiece, 0], [Catch(1), Catch(1), Catch(2)]);
        // The octopus brings 80 and so the clownfish before it 10, together the 90 at which the
        // scene was offered.
        Assert.Equal(new() { TotalScore = 90, AddScore = 80, MaxScore = 90 }, _guest.Heard.One<CC_CustomSceneScoreSync>(CcCustomSceneScoreSync));
        Assert.Equal(3, _guest.Role.Of<SceneBuilder>().CommonChips);

        _guest.Go(CbEnterCustomScene, Entry(builds: false));
        _guest.Ask(CcGetCustomTriggers, new CC_GetCustomTriggerReq());
        // A day ends the publication and also the round that is still open, so catching and
        // entering are refused for different reasons.
        World.Hurry(TimeSpan.FromDays(1), TimeSpan.FromDays(1));
        Assert.Equal([(int)TimeIsUp, (int)NotPublished], [Catch(1), _guest.Ask(CbEnterCustomScene, Entry(builds: false))]);
    }

    [Fact]
    public void Chips_upgrade_a_unit_and_at_its_best_buying_it_again_gives_back_less_than_it_costs()
    {
        int Buy(bool inChips = false) => _owner.Ask(CbCustomSceneBuyUnitItem, new CB_BuyCustomSceneUnitItemReq { UnitId = Turtle, UseCommonChip = inChips });
        int Upgrade() => _owner.Ask(BcCustomSceneUpgradeUnit, new CB_CustomSceneUpgradeUnitReq { UnitId = Turtle });

        // The first purchase gives the unit itself and no chips to upgrade with; the second gives
        // enough for one upgrade. The next upgrade needs two more purchases.
        Assert.Equal([(int)UnitNotOwned, (int)TooFewChips, 0, (int)TooFewChips, 0, 0], [Upgrade(), Buy(inChips: true), Buy(), Upgrade(), Buy(), Upgrade()]);
        Assert.Equal([0, (int)TooFewChips, 0, 0, (int)Highest, 0], [Buy(), Upgrade(), Buy(), Upgrade(), Upgrade(), Buy()]);
        // Once the unit is at its highest, a purchase yields common chips. The bound works out as
        // 20 - 1, so 19 passes and 20 does not.
        Assert.InRange(_owner.Heard.One<BC_BuyCustomSceneUnitItemResp>(CbCustomSceneBuyUnitItem).CommonChipCount, 1, 1000 / 50 - 1);
    }
}
