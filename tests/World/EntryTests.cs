/*
 * Takes a client and its servers through the ways into, between and out of scenes, including
 * refusals, lost connections and restarts. Most tests begin with EnterLobby, often followed by
 * EnterTable, and then drive SceneMgr or feed in a message directly. RunUntil advances the game
 * until a condition holds, so successive waits also fix the order in which things must happen. A
 * load counts as finished when IsLoadOver is true and the loading screen has faded to 0.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.GameWorld;

public sealed class EntryTests : IDisposable
{
    /// <summary>
    /// These are ids of scenes. Lobby hides the member of the same name in ClientFixture, which is
    /// the id of a view. Mirror gets its configuration in the tests that use it.
    /// </summary>
    const int Lobby = 1001, Table = 2001, Mirror = 9001;

    readonly ClientFixture _client = new();

    /// <summary>
    /// Looked up at each use, because a game that begins anew replaces the instance; LoadingScreen
    /// follows it for the same reason.
    /// </summary>
    static NylGameCore Core => NylGameCore.Instance!;

    static Group LoadingScreen => Core.mTransform.Find("Canvas/Loading/EnterLoadingPanel")!.Object.GetComponent<Group>()!;

    public void Dispose() => _client.Dispose();

    [Fact]
    public void A_visitor_comes_from_the_login_into_the_lobby()
    {
        _client.RunToLogin();
        LogIn();
        // The screen must be opaque before the camera is switched off, and the camera is on again
        // once the screen is gone.
        _client.RunUntil(() => LoadingScreen.Alpha == 1);
        _client.RunUntil(() => NylCamController.Instance is { mCam.Enabled: false });
        _client.RunUntil(() => Core.SceneMgr.IsLoadOver && LoadingScreen.Alpha == 0);
        Assert.IsType<NylMainScene>(Core.SceneMgr.currentScene);
        Assert.True(NylCamController.Instance!.mCam.Enabled);
        Assert.False(LoadingScreen.IsTouchable);
        Assert.DoesNotContain(_client.Lines, line => line.StartsWith("E"));
        _client.RunUntil(() => Core.NetMgr.Ping >= 0);
    }

    [Fact]
    public void At_a_table_the_player_has_a_unit_that_the_servers_know()
    {
        EnterLobby();
        int created = 0;
        // Added after the lobby is loaded, so that only the unit made at the table is counted.
        NylEventTrigger.AddListener(EventTriggerType.CreateRole, _ => created++);
        EnterTable();
        var master = Core.SceneMgr.currentScene!.Master!;
        Assert.Equal((Gate.Instance.PlayerEntityID, true, 1000, 1), (master.NetId, master.IsMaster, master.Hp, created));
        Assert.Same(master, NylFactoryMgr.GetUnitByGuid(Gate.Instance.PlayerEntityID));
        Assert.Same(master, NylCamController.Instance!.Master);

        Core.SceneMgr.LoadSceneWithEnterCopy(Lobby, 0);
        _client.RunUntil(() => Core.SceneMgr is { IsLoadOver: true, currentScene: NylMainScene });
        Assert.False(master.Exists());
        Assert.Empty(NylFactoryMgr.AllUnits);
    }

    /// <summary>
    /// The first case leaves the unknown scene to the servers. The other two replace their handler
    /// with one that does nothing; the third then hands the client an answer that names the unknown
    /// scene. In the second nothing arrives at all, so the client has to give up by itself.
    /// </summary>
    [Theory]
    [InlineData("refused")]
    [InlineData("not answered")]
    [InlineData("answered with an unknown scene")]
    public void A_scene_goes_on_when_the_way_out_of_it_is(string end)
    {
        const int unknown = 77;
        EnterLobby();
        EnterTable();
        _client.RunUntil(() => Core.NetMgr.IsOnEnableTrigger);
        if (end != "refused")
            _client.OnServer((world, _) => world.Base.OnIn<CB_ClientChangeSceneReq>(_ => true, MsgId.CbChangeScene, (_, _) => { }));
        Core.SceneMgr.LoadSceneWithEnterCopy(unknown, 0);
        // Asking twice must not leave a second request pending: the wait below needs the client to
        // be ready again in every respect.
        Core.SceneMgr.LoadSceneWithEnterCopy(unknown, 0);
        Assert.False(Core.IsSuccessful);
        if (end.EndsWith("scene"))
            Gate.Instance.Receive(MsgId.CbPshEnterRoomResult, new BC_ClientEnterRoomResultPsh { SceneId = unknown });
        _client.RunUntil(() => Core is { IsSuccessful: true, SceneMgr: { IsLoadOver: true, IsLoadLevel: true }, NetMgr.IsOnEnableTrigger: true });
        Assert.Equal((Table, false), (Core.SceneMgr.CurSceneId, NylUiMgr.Instance.GetViewActive(Waiting)));
    }

    [Fact]
    public void Without_servers_the_player_has_his_unit_in_any_scene()
    {
        _client.RunToLogin();
        // Must come before EnterScene. The player's id and the lock of the views, otherwise not
        // touched by these tests, are set by hand here.
        Core.NetMgr.StandAlone(true);
        (Core.PlayerId, NylUiMgr.Instance.LockNode) = (1011, false);
        Core.SceneMgr.EnterScene(Table);
        _client.RunUntil(() => Core.SceneMgr.IsLoadLevel);
        // No server reports that everything has been received, so the test does it once the level
        // is loaded.
        Core.SceneMgr.OnReceiveComplete();
        _client.RunUntil(() => Core.SceneMgr.IsLoadOver);
        var master = Core.SceneMgr.currentScene!.Master!;
        Assert.Equal((true, true, master), (master.IsMaster, master.GetCustomComponent<NylNetAgent>()!.IsMaster, NylCamController.Instance!.Master));
    }

    [Fact]
    public void A_revival_gives_the_unit_its_life_and_frees_the_camera()
    {
        EnterLobby();
        EnterTable();
        var master = Core.SceneMgr.currentScene!.Master!;
        var camera = NylCamController.Instance!;
        camera.IsStopController = true;
        // Only a rise from zero is a revival. Falling from 1000 to 500 leaves the camera stopped,
        // and so does a second 0; going from 0 to 700 frees it.
        foreach (var (hp, isStopped) in new[] { (500, true), (0, true), (0, true), (700, false) })
        {
            Gate.Instance.PlayerAvatar!.AttrInfo.ConvertFromPbInfo(new() { MaxHp = 1000, Hp = hp }, Gate.Instance.PlayerAvatar, true);
            Assert.Equal((hp, isStopped), (master.Hp, camera.IsStopController));
        }
    }

    [Fact]
    public void A_scene_and_its_mirror_share_their_units_and_their_music()
    {
        EnterLobby();
        EnterTable();
        var table = Core.SceneMgr.currentScene!;
        var master = table.Master!;
        // The music arrives later than the scene, so it is awaited before it is kept for
        // comparison.
        _client.RunUntil(() => table.BgmSource.Exists());
        var music = table.BgmSource;
        // Counted before the change, so that anything the mirror adds and leaves behind shows
        // after the return.
        int parts = Core.SceneMgr.SceneRoot!.Transform.ChildCount;
        Config_Scene.SetData(Mirror, new Config_Scene { UID = Mirror, SceneType = ZqSceneType.MirrorScene, OriginSceneUid = Table, TriggerGroup = "Cove" });
        // The servers keep their own tables, so the new scene has to be made known to them as
        // well.
        _client.OnServer((world, _) => world.Tables.Set(Config_Scene.GetData(Mirror)!));
        Core.SceneMgr.EnterScene(Mirror);
        // A single frame is enough, since nothing is loaded between a scene and its mirror. Only
        // one of the two is entered at a time.
        _client.RunFrame();
        var mirror = Core.SceneMgr.currentScene!;
        Assert.NotSame(table, mirror);
        Assert.Equal((Mirror, true, false), (mirror.Scene, mirror.IsEnter, table.IsEnter));
        Assert.Same(music, mirror.BgmSource);
        Core.SceneMgr.EnterScene(Table);
        _client.RunFrame();
        Assert.Same(table, Core.SceneMgr.currentScene);
        Assert.True(table.IsEnter);
        Assert.Same(master, table.Master.OrNone());
        Assert.Equal(parts, Core.SceneMgr.SceneRoot.Transform.ChildCount);
        Assert.Equal((0f, Table), (LoadingScreen.Alpha, table.Scene));

        // From elsewhere the way leads through the scene that it mirrors.
        Core.SceneMgr.LoadSceneWithEnterCopy(Lobby, 0);
        _client.RunUntil(() => Core.SceneMgr is { IsLoadOver: true, currentScene: NylMainScene } && LoadingScreen.Alpha == 0);
        Core.SceneMgr.LoadSceneWithEnterCopy(Mirror, 0);
        _client.RunUntil(() => Core.SceneMgr is { IsLoadOver: true, currentScene: NylBattleScene } && LoadingScreen.Alpha == 0);
        // Inside a mirror reached from elsewhere, the scene object is that of the table, while
        // SceneId names the mirror.
        Assert.Equal((Table, Mirror), (Core.SceneMgr.currentScene!.Scene, Core.SceneMgr.SceneId));
    }

    [Fact]
    public void A_level_is_loaded_by_its_name_behind_the_screen_and_whoever_waits_is_told_once()
    {
        EnterLobby();
        var camera = NylCamController.Instance;
        // If the action is never called, `end` stays 0 and the difference falls below the 1.6
        // seconds that the load must take at least.
        double start = World.Current.Time.Now, end = 0;
        Core.SceneMgr.OverAction = () => end = World.Current.Time.Now;
        LoadingScreen.Object.GetComponent<NylUIEnterWorldController>()!.OnLoadScene("sce_cove");
        _client.RunUntil(() => LoadingScreen.Alpha == 1);
        _client.RunUntil(() => LoadingScreen.Alpha == 0);
        Assert.InRange(end - start, 1.6, double.MaxValue);
        Assert.Null(Core.SceneMgr.OverAction);
        // The load replaces the camera: the one from before is gone and the new one follows.
        Assert.Equal((false, true), (camera.Exists(), NylCamController.Instance!.Follows));
    }

    [Fact]
    public void Another_player_at_the_table_has_a_unit_until_he_leaves()
    {
        EnterLobby();
        EnterTable();
        NylUnit other;
        // Leaving this block disposes the second client, which is how the other player leaves the
        // table.
        using (var player = RawClient.Enter(_client.Server, "other"))
        {
            player.Travel(Table);
            _client.RunUntil(() => NylFactoryMgr.GetUnitByGuid(player.RoleGuid) is { isRest: true });
            other = NylFactoryMgr.GetUnitByGuid(player.RoleGuid)!;
            Assert.Equal((true, false, "Visitor 100002"), (other.IsPlayer, other.IsMaster, other.PlayerName));
        }
        _client.RunUntil(() => !other.Exists());
        Assert.DoesNotContain(other, NylFactoryMgr.AllUnits);
    }

    [Fact]
    public void A_scene_that_is_named_while_another_one_loads_takes_its_place()
    {
        _client.RunToLogin();
        LogIn();
        int entered = 0;
        // Servers that take their time let the player into the lobby first; that does not count.
        NylEventTrigger.AddListener(EventTriggerType.EnterWorldScene, _ => entered += Core.SceneMgr.currentScene is NylBattleScene ? 1 : 0);
        var server = _client.Server;
        // The servers work on threads of their own, so their handlers are changed under their
        // lock.
        lock (server.World.Sync)
            server.World.Cell.On<NoneReq>(MsgId.CcCreateGoldGroup, (call, _) => server.World.Rooms.Travel(call.Player, Table, 0));
        // Waits only until the lobby is the current scene, not until it is loaded, so that the
        // order to travel can arrive during the load.
        _client.RunUntil(() => Core.SceneMgr.currentScene is NylMainScene);
        // A number that is out of use.
        Gate.Instance.CellRPC(MsgId.CcCreateGoldGroup, null);
        _client.RunUntil(() => Core.SceneMgr is { IsLoadOver: true, currentScene: NylBattleScene } && LoadingScreen.Alpha == 0);
        // Further frames, in which a second entry into the table would be noticed.
        _client.RunFrames(120);
        Assert.Equal(1, entered);
    }

    [Fact]
    public void Who_asks_for_a_scene_in_vain_on_his_way_to_another_arrives_there()
    {
        const int unknown = 77;
        EnterLobby();
        Core.SceneMgr.LoadSceneWithEnterCopy(Table, 0);
        // The level is there but the load is not over, so the vain request falls in between. It
        // must neither stop the arrival nor leave the waiting view open.
        _client.RunUntil(() => Core.SceneMgr is { IsLoadLevel: true, currentScene: NylBattleScene });
        Core.SceneMgr.LoadSceneWithEnterCopy(unknown, 0);
        _client.RunUntil(() => Core.SceneMgr.IsLoadOver && LoadingScreen.Alpha == 0);
        Assert.Equal((Table, false), (Core.SceneMgr.CurSceneId, NylUiMgr.Instance.GetViewActive(Waiting)));
    }

    [Fact]
    public void The_loading_screen_comes_back_after_a_scene_that_could_not_be_loaded()
    {
        const int unknown = 77;
        EnterLobby();
        // The mirror itself is known, but the scene it stands for is not, so the load fails after
        // it has been announced. The loading screen's object is then switched off and has to be
        // switched on for the next load.
        Config_Scene.SetData(Mirror, new Config_Scene { UID = Mirror, SceneType = ZqSceneType.MirrorScene, OriginSceneUid = unknown });
        Gate.Instance.Receive(MsgId.CbPshEnterRoomResult, new BC_ClientEnterRoomResultPsh { SceneId = Mirror });
        _client.RunUntil(() => !LoadingScreen.Object.IsActive);
        EnterTable();
        Assert.True(LoadingScreen.Object.IsActive);
    }

    [Fact]
    public void A_game_that_begins_anew_leaves_neither_launcher_nor_loading_screen_behind()
    {
        EnterLobby();
        Core.SceneMgr.LoadSceneWithEnterCopy(Table, 0);
        _client.RunUntil(() => Core.SceneMgr.currentScene is NylBattleScene);
        // The first restart interrupts the load of the table; the second follows as soon as the
        // new instance exists.
        for (int i = 0; i < 2; i++)
        {
            var old = Core;
            old.ExplorerMgr.OnResetConfig();
            _client.RunUntil(() => NylGameCore.Instance.Exists() && Core != old);
        }
        _client.RunToLogin();
        // Searches the roots of all scenes, so a launcher left over from either restart would be
        // counted too.
        Assert.Single(_client.World.Scenes.All.SelectMany(scene => scene.Roots).SelectMany(root => root.GetComponentsBelow<NylRegistered>()));
        EnterLobby();
        NylEventTrigger.Diepatch(EventTriggerType.ExitToInternet);
        Assert.True(Core.SceneMgr.IsLoadOver);
    }

    [Fact]
    public async Task A_connection_lost_on_the_way_leaves_the_loading_screen_and_the_way_back_leads_to_the_login()
    {
        EnterLobby();
        bool isLost = false;
        NylEventTrigger.AddListener(EventTriggerType.ExitToInternet, _ => isLost = true);
        Core.SceneMgr.LoadSceneWithEnterCopy(Table, 0);
        // The servers stop only when the screen covers everything, that is, in the middle of the
        // load.
        _client.RunUntil(() => LoadingScreen.Alpha == 1);
        await _client.Server.DisposeAsync();
        _client.RunUntil(() => isLost);
        _client.RunFrames(120);
        // Losing the connection does not end the load: the screen stays until BackToChose leads to
        // the login.
        Assert.Equal((1, false), (LoadingScreen.Alpha, Core.SceneMgr.IsLoadOver));

        Core.SceneMgr.BackToChose();
        _client.RunUntil(() => _client.World.Scenes.Find("sce_game_login_new") != null && LoadingScreen.Alpha == 0);
        Assert.Null(Core.SceneMgr.currentScene);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_message_of_a_lost_connection_stays_when_the_load_has_just_begun(bool isPictureThere)
    {
        EnterLobby();
        var left = Core.SceneMgr.currentScene;
        // The event is raised directly, so the load begins without the servers being asked.
        EntityEventDispatcher.Instance.Dispatch(EntityEventType.EnterRoomResultPsh, Lobby, 0L, 0L, 0);
        // With false the condition holds from the start and the connection is lost right at the
        // beginning. With true the old scene must have been replaced first.
        _client.RunUntil(() => !isPictureThere || Core.SceneMgr.currentScene != left);
        NylEventTrigger.Diepatch(EventTriggerType.ExitToInternet);
        _client.Await(Prompt);
        _client.RunFrames(120);
        Assert.True(NylUiMgr.Instance.GetViewActive(Prompt));
    }

    [Fact]
    public void The_message_of_a_lost_connection_gives_way_to_no_question_until_it_is_answered()
    {
        EnterLobby();
        NylEventTrigger.Diepatch(EventTriggerType.ExitToInternet);
        // Both use the same prompt view. The question must neither replace the message nor come up
        // after it has been answered.
        NylUiMgr.Instance.Show(Prompt, "Sell", "Do you want to sell it?", "SELL", "CANCEL");
        _client.Await(Prompt);
        Assert.Equal("Connection lost", _client.TextOf(Prompt, "Panel/Ribbon/Title"));
        _client.Click(Prompt, "Panel/Buttons/Confirm");
        _client.EnterLobby();
        _client.RunFrames(60);
        Assert.False(NylUiMgr.Instance.GetViewActive(Prompt));

        // Unanswered, it does not follow the player to his next login.
        NylEventTrigger.Diepatch(EventTriggerType.ExitToInternet);
        // Going back without an answer has to free the prompt, or the question after the next
        // login would not be shown.
        Core.SceneMgr.BackToChose();
        _client.EnterLobby();
        NylUiMgr.Instance.Show(Prompt, "Sell", "Do you want to sell it?", "SELL", "CANCEL");
        _client.RunUntil(() => _client.TextOf(Prompt, "Panel/Ribbon/Title") == "Sell");
        Assert.Empty(_client.Errors);
    }

    [Fact]
    public void Servers_that_do_not_set_a_scene_going_count_as_lost_after_a_while()
    {
        EnterLobby();
        bool isLost = false;
        NylEventTrigger.AddListener(EventTriggerType.ExitToInternet, _ => isLost = true);
        Core.SceneMgr.LoadSceneWithEnterCopy(Table, 0);
        // The time is measured from the moment the loading screen knows its destination, not from
        // the request.
        _client.RunUntil(() => LoadingScreen.Object.GetComponent<NylUIEnterWorldController>()!.EnterSenceID == Table);
        double start = _client.World.Time.Now;
        // They hang from now on.
        lock (_client.Server.World.Sync)
            _client.RunUntil(() => isLost);
        Assert.InRange(_client.World.Time.Now - start, 14.5, 15.5);
    }

    /// <summary>
    /// Also works after a return to the login, since it waits for the login first.
    /// </summary>
    void EnterLobby()
    {
        _client.RunToLogin();
        LogIn();
        _client.RunUntil(() => Core.SceneMgr.IsLoadOver && LoadingScreen.Alpha == 0);
    }

    void EnterTable()
    {
        Core.SceneMgr.LoadSceneWithEnterCopy(Table, 0);
        _client.RunUntil(() => Core.SceneMgr is { IsLoadOver: true, currentScene: NylBattleScene } && LoadingScreen.Alpha == 0);
    }

    /// <summary>
    /// Returns as soon as a role has been chosen and does not wait for the lobby, so that tests can
    /// watch the load from its beginning.
    /// </summary>
    void LogIn()
    {
        Login.Instance.ReqLogin(1, 2, "device");
        Login.Instance.Connect("127.0.0.1", _client.Server.LoginPort);
        // The role can only be selected once the account's roles have arrived.
        _client.RunUntil(() => Core.NetMgr.AccountRoleInfo != null);
        // Any level will do for the table.
        Config_Scene.GetData(Table)!.MapName = Config_Scene.GetData(Lobby)!.MapName;
        Core.NetMgr.OnAutoSelectRole();
    }
}
