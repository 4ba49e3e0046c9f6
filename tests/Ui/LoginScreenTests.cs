/*
 * Puts the login screen before answers that a friendly server would not give and checks what it
 * tells the player and whether he can go on. Answers come in three ways: by a direct call of
 * LoginComplete, by changing the server's answer on the line, or by a listener of the test at the
 * account's events. A failure passed on to the next way in is collected in _refused; a message is
 * read from the prompt. After its own listeners, a test calls OnInit of NylNetEventCall before it
 * logs in normally again.
 */
using Google.Protobuf.Collections;
using Oxnyl.Client;
using Oxnyl.Engine;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Ui;

/// <summary>What the login screen does with the answers of a login server.</summary>
public sealed class LoginScreenTests : IDisposable
{
    const int Update = 104031;

    readonly ClientFixture _game = new();
    readonly List<int> _refused = [];

    public LoginScreenTests()
    {
        _game.Await(LoginView);
        EntityEventDispatcher.Instance.AddListener(EntityEventType.MobileLoginFailure, (int method) => _refused.Add(method));
    }

    public void Dispose() => _game.Dispose();

    static NylRegistered Screen => NylGameCore.Instance!.GetRegistered()!;

    /// <summary>
    /// Null means that no prompt is open, so a test can also check that the player was told
    /// nothing.
    /// </summary>
    static string? Message => Views.GetViewActive(Prompt)
        ? Views.GetViewTransform(Prompt)!.Find("Panel/Message")!.Object.GetComponent<Text>()!.Content
        : null;

    /// <summary>
    /// The same code may be silent for one method and told for another: 7 is silent for method 4
    /// but has a message for method 2. Code 1 is told without being passed on as a failure.
    /// </summary>
    [Theory]
    [InlineData(7, 4, null, true)]
    [InlineData(7, 2, "Logon Failure, Unknown Error, Error ID:7", true)]
    [InlineData(3, 5, "Your last login has run out. Please log in again.", true)]
    [InlineData(3, 6, "Your last login has run out. Please log in again.", true)]
    [InlineData(1, 4, "This way to log in is not available here.", false)]
    public void An_answer_is_told_or_left_to_the_next_way_in(int code, int method, string? message, bool isLeft)
    {
        Screen.LoginComplete(code, method);
        Assert.Equal((message, isLeft), (Message, _refused.Count == 1));
    }

    [Theory]
    [InlineData(29)]
    [InlineData(19)]
    public void An_answer_that_asks_for_an_update_opens_it_and_the_next_click_leads_on(int code)
    {
        var line = _game.LayLine();
        // The server's real answer is changed on its way. Setting this back to null lets the next
        // login through as it is.
        line.OnLogin = answer => answer.ErrCode = code;
        _game.Click(Screen.QuickEnter!.Object);
        _game.Await(Update);
        line.OnLogin = null;
        _game.Click(Update, "Panel/Close");
        _game.EnterLobby();
    }

    [Fact]
    public void A_player_to_whom_the_game_is_closed_is_told_so_and_his_answer_ends_it()
    {
        _game.LayLine().OnLogin = answer => answer.ErrCode = 34;
        _game.Click(Screen.QuickEnter!.Object);
        _game.RunUntil(() => Message != null);
        Assert.Equal("You cannot play at present. Please come back later.", Message);
        // The prompt leaves no way back to the login: confirming it ends the application.
        _game.Click(Prompt, "Panel/Buttons/Confirm");
        Assert.True(_game.World.Application.IsQuitting);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(60)]
    public void A_role_that_the_server_makes_after_its_list_is_awaited_and_selected_once(int frames)
    {
        var entered = new List<int>();
        var events = EntityEventDispatcher.Instance;
        events.AddListener(EntityEventType.AccountInfo, (Account account, RepeatedField<PbAccountRoleInfo> roles, long last) =>
        {
            // The server's real role is kept, an empty list is reported in its place and the role
            // handed in afterwards, after no time or after one second.
            var role = roles[0].Clone();
            // OnInit has to come before the test's own listener for the room, or setting up the
            // game's listeners could take its place.
            NylSingle.GetSingle<NylNetEventCall>()!.OnInit();
            events.AddListener(EntityEventType.EnterRoomResultPsh, (int scene, long owner, long time, int copy) => entered.Add(scene));
            account.Receive(MsgId.CbListRole, new Account_ListRoleRep());
            NylGameCore.Instance!.TimerMgr.AddTimer(() =>
            {
                account.Receive(MsgId.CbCreateRole, new Account_CreateRoleRep { Info = role });
                return false;
            }, frames / 60f, 0, 0);
        });
        _game.Click(Screen.QuickEnter!.Object);
        _game.RunUntil(() => entered.Count > 0);
        // A role selected twice would enter twice, and sixty more frames leave time for the second
        // entry.
        _game.RunFrames(60);
        Assert.Single(entered);
        Assert.Null(Message);
    }

    [Fact]
    public void After_a_logout_another_platforms_code_logs_in()
    {
        _game.EnterLobby();
        NylGameCore.Instance!.SceneMgr.BackToChose();
        _game.Await(LoginView);
        // The code comes in after the way through the lobby and back. Its answer must appear on
        // the login screen that is shown now.
        NylSingle.GetSingle<NetMobileHandler>()!.OnMobileLoginCode("code");
        _game.RunUntil(() => Message == "This way to log in is not available here.");
    }

    [Fact]
    public void The_first_account_has_a_button_of_its_own_from_then_on()
    {
        _game.EnterLobby();
        string name = Self.Nickname;
        NylGameCore.Instance!.SceneMgr.BackToChose();
        _game.Await(LoginView);
        // The button has to be visible and to carry the name the player had in the lobby, which
        // was read before he left.
        _game.RunUntil(() => _game.World.Scenes.FindObject("Canvas/Registered")?.Transform.Find("btnAccount") is { Object.IsActive: true } button
            && button.Find("txtUse")!.Object.GetComponent<Text>()!.Content == name);
    }

    [Fact]
    public void A_visitor_who_is_refused_is_tried_once_more_and_then_told()
    {
        Screen.LoginComplete(7, 99);
        // The first refusal of method 99 stays untold because another try follows. The second
        // brings the message, and both together make one reported failure.
        Assert.Null(Message);
        Screen.LoginComplete(7, 99);
        Assert.Equal("Logon Failure, Unknown Error, Error ID:7", Message);
        Assert.Equal([99], _refused);
    }

    /// <summary>It may be the first thing that is clicked after the start.</summary>
    [Fact]
    public void The_last_account_logs_in_at_the_server_that_is_set()
    {
        var last = _game.World.Scenes.FindObject("Canvas/Registered")!.Transform.Find("btnAccount")!.Object;
        // No account has logged in during this game, so the button is made visible by hand.
        last.IsActive = true;
        _game.Click(last);
        // This server does not know the account, but it answers.
        _game.RunUntil(() => _refused.Count > 0);
    }

    [Fact]
    public void A_login_that_was_cut_off_does_not_enter_beside_the_next_one()
    {
        var entered = new List<int>();
        EntityEventDispatcher.Instance.AddListener(EntityEventType.EnterRoomResultPsh, (int scene, long owner, long time, int copy) => entered.Add(scene));
        // This login is accepted and then broken off by the error, while its entry may still be
        // under way. The click that follows must bring one entry, not two.
        Screen.LoginComplete(0, 99);
        Screen.OpenError();
        Views.Hide(Prompt);
        _game.Click(Screen.QuickEnter!.Object);
        _game.RunUntil(() => entered.Count > 0);
        _game.RunFrames(60);
        Assert.Single(entered);
    }

    [Fact]
    public void A_login_that_is_refused_or_left_waiting_behind_the_gate_says_why_and_can_be_tried_again()
    {
        const string silent = "The game's server does not answer. Please try again.";
        var events = EntityEventDispatcher.Instance;
        (Action Fault, string Message)[] cases =
        [
            (() => OnRoles(account => account.Receive(MsgId.CbListRole, new Account_ListRoleRep { Ret = 77 })),
                "Logon Failure, Unknown Error, Error ID:77"),
            (() => OnRoles(account => account.SelectAvatar(-5)), "This player does not exist any more."),
            (() => OnRoles(_ => Screen.EntryLimit = 0), silent),
            (() => events.AddListener(EntityEventType.EnterRoomResultPsh, (int scene, long owner, long time, int copy) => { Screen.EntryLimit = 0; }), silent),
        ];
        foreach (var (fault, message) in cases)
        {
            fault();
            _game.Click(Screen.QuickEnter!.Object);
            _game.RunUntil(() => Message != null);
            // Besides the right message, the screen must take clicks again and the waiting view
            // must be gone, or a second try would be impossible.
            Assert.Equal((message, true, false), (Message, Screen.CanvasFunction!.IsTouchable, Views.GetViewActive(Waiting)));
            _game.Click(Prompt, "Panel/Buttons/Confirm");
            // The listeners and the limit are put back because the cases share one game and the
            // next one starts with an ordinary click.
            NylSingle.GetSingle<NylNetEventCall>()!.OnInit();
            Screen.EntryLimit = 20;
        }
        _game.EnterLobby();

        void OnRoles(Action<Account> instead) =>
            events.AddListener(EntityEventType.AccountInfo, (Account account, RepeatedField<PbAccountRoleInfo> roles, long last) => instead(account));
    }

    [Fact]
    public void Every_login_adds_the_backup_hosts_and_needs_an_address()
    {
        var net = NylGameCore.Instance!.NetMgr;
        var texts = NylConfigProvider.Dict;
        texts.AddData(new Config_Dict { UID = 901, Key = "ServerIp_1", Chs = "one" });
        texts.AddData(new Config_Dict { UID = 902, Key = "ServerIp_2", Chs = "two" });
        Screen.OnSettingServer();
        Screen.OnSettingServer();
        // A second call appends the hosts again without emptying the list, so both appear twice,
        // in the order of their keys.
        Assert.Equal(["one", "two", "one", "two"], net.AddressBack);
        // With no texts left there is no address to be found, and the call throws instead of going
        // on without one.
        texts.Clear();
        Assert.Throws<InvalidOperationException>(Screen.OnSettingServer);
    }
}
