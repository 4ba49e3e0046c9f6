/*
 * Plays the client through its screens, clicking nodes by their path and typing with keys, while a
 * second player without screens speaks to the same server in plain messages. Client and server run
 * side by side, so a step that needs an answer runs frames until the screen or the avatar's
 * contact data shows it. Fixed numbers of frames are used where something must not happen. Some
 * tests hold the world's lock to delay the server, or push messages from the server's side that
 * the players' requests would not bring about. Many end by checking that the client has logged no
 * errors.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.ClientFixture;
using Vector3 = System.Numerics.Vector3;

namespace Oxnyl.Tests.Social;

/// <summary>The game's own player at its screens, with a second one on the wire.</summary>
public sealed class SocialScreenTests : IDisposable
{
    const int Table = 40031;
    const int Bar = 340031, Chat = 341031, Friends = 342031, Group = 343031, Card = 344031, LinkedItem = 345031, GuildView = 346031;
    const string ChatLines = "Drawer/Body/Transcript", TalkPane = "Panel/Page/Talk/Open", MemberPane = "Panel/Members/Talk/Open";
    /// <summary>
    /// Holds markup, format placeholders, line breaks and words shaped like a link, all of which
    /// have to appear as plain text. The Chinese words serve to recognise the line once it has
    /// arrived.
    /// </summary>
    const string Hostile = "<size=300><color=red><a href=1>{0} %s 你好</a>\n\nteam:1";

    readonly ClientFixture _client = new(server: new() { StoppedAt = DateTimeOffset.UtcNow });
    readonly RawClient _other;

    public SocialScreenTests()
    {
        _client.EnterLobby();
        _other = RawClient.Enter(_client.Server, "other");
    }

    public void Dispose()
    {
        // The second player is connected to the server that the fixture holds, so he leaves before
        // it is taken down.
        _other.Dispose();
        _client.Dispose();
    }

    [Fact]
    public void News_of_friends_break_no_screen_while_another_role_is_on_its_way()
    {
        var own = Self;
        // The avatar is held in a local because the gate is now told that the player is entity 77,
        // and the friend data must still reach the former avatar.
        Gate.Instance.SetPlayerEntityId(77);
        own.Receive(MsgId.CbFriendDataSync, new BC_GetFriendDataSync());
        _client.RunFrames(5);
        Assert.Empty(_client.Errors);
    }

    [Fact]
    public void Enter_opens_the_chat_and_sends_and_only_true_links_open_something()
    {
        OpenChat();
        Send("/addgold 5");
        // The command was sent first, so if it had gone out as chat the other player would read it
        // in place of this greeting.
        Send("ahoy");
        var heard = _other.ReadPush<ChatSync>(MsgId.CbChat);
        Assert.Equal(("ahoy", Self.Guid), (heard.Content.Text, heard.SendGuid));

        _client.Click(Chat, "Drawer/Body/Composer/Row/Link");
        ClickFirst(Chat, "Drawer/Body/Composer/Links/Items");
        // Nothing is typed: the link picked from the list already stands in the field, and Enter
        // alone sends it.
        Send("");
        ClickLastLink(Chat, ChatLines);
        _client.Click(LinkedItem, "Panel/Close");

        // Past the local server's cleaning, as another server might send it.
        var forged = new ChatSync { Channel = 2, SendGuid = _other.RoleGuid, SendNick = Hostile, Content = new() { Text = Hostile.PadRight(10_000, 'W') } };
        _client.OnServer((_, role) => role.Push(MsgId.CbChat, forged));
        _client.RunUntil(() => Lines(Chat, ChatLines)[^1].Content.Contains("你好"));
        var line = Lines(Chat, ChatLines)[^1];
        Assert.Empty(line.Links);
        // The placeholders are still there, so the text was not run through a formatter on its way
        // to the screen.
        Assert.Contains("{0} %s", line.Content);
        // The line was padded to ten thousand characters; the upper bound shows that it was cut
        // and cannot push the rest of the talk away, the lower one that it still takes up room.
        Assert.InRange(line.PreferredHeight, 30, 250);

        // The key that closes it does not open it again.
        _client.Click(Chat, "Drawer/Body/Composer/Row/Field");
        Send("");
        // A second opening would come some frames later, so the check waits for it.
        _client.RunFrames(10);
        Assert.False(Views.GetViewActive(Chat));

        _client.Click(Lobby, "Rooms/Room1");
        _client.RunUntil(() => Views.GetViewActive(Table) && Views.GetViewTransform(Bar)?.Find("Round")!.Object.IsActive == true);
        OpenChat();
        Send("good luck");
        _client.RunUntil(() => Rows(Views.GetViewTransform(Bar)!).Exists(bubble => bubble.Name.StartsWith("Bubble")));
        var bubble = Rows(Views.GetViewTransform(Bar)!).Single(bubble => bubble.Name.StartsWith("Bubble"));
        Assert.Equal("good luck", _client.TextOf(Bar, bubble.Name + "/Words"));
        // The last character of a bubble's name is its seat: Bubble2 has to stand at the same X as
        // the battery of Seat2. Seats are single digits here, since one character is read.
        Assert.Equal(Part(Table, $"Table/Seat{bubble.Name[^1]}/Battery").Position.X, bubble.Position.X, 0.01);
        // At the table the chat closes after one line, while in the lobby it stayed open between
        // two calls of Send.
        Assert.False(Views.GetViewActive(Chat));

        // The pond, once fired into, does not keep the key.
        _client.Click(Table, "Table");
        // The click has left something selected, which is the state in which Enter could go
        // astray; OpenChat must still succeed.
        Assert.NotNull(_client.World.Pointer.Selected);
        OpenChat();
        Assert.Empty(_client.Errors);
    }

    [Fact]
    public void Two_players_become_friends_talk_and_share_a_group()
    {
        _other.Call(MsgId.CbAddFriend, new CB_AddFriendReq { Guid = Self.Guid });
        _client.RunUntil(() => _client.NewsOf("Bottom/Friends") == "1");
        // The request is open at once.
        _client.Open("Bottom/Friends", Friends);
        // No row is chosen before this click, so it works only if the window has opened the
        // request by itself. The third button accepts it.
        _client.Click(Friends, TalkPane + "/Buttons/Third");
        _client.RunUntil(() => Self.FriendMgr!.Friends.Talks.Count == 1);
        long talk = Self.FriendMgr!.Friends.Talks.Keys.Single();

        _other.Call(MsgId.CbContactChatReq, new CB_ContactChatReq { TalkGuid = talk, Content = new() { Text = "hello" } });
        // The talk is not open yet, so the line counts as unread on the tab; the mark has to go
        // once the talk has been opened and read.
        _client.RunUntil(() => _client.TextOf(Friends, "Panel/Tabs/Talks/Mark/Count") == "1");
        _client.Click(Friends, "Panel/Tabs/Talks");
        ClickFirst(Friends, "Panel/Page/List");
        Send("hello to you");
        _client.RunUntil(() => Lines(Friends, TalkPane + "/Transcript").Select(line => line.Content).SequenceEqual(["hello", "hello to you"]));
        Assert.False(Part(Friends, "Panel/Tabs/Talks/Mark").Object.IsActive);

        // A long talk lets go of its messages, and the older ones come back when they are asked for.
        for (int i = 0; i < 450; i++)
            _other.Call(MsgId.CbContactChatReq, new CB_ContactChatReq { TalkGuid = talk, Content = new() { Text = $"line {i}" } });
        // With the two greetings 452 lines have been said, yet the client may keep fewer than 100
        // of them. Waiting for the last line as well makes sure that the count is taken after the
        // flood and not in the midst of it.
        _client.RunUntil(() => Lines(Friends, TalkPane + "/Transcript")[^1].Content == "line 449" && Held() < 100);
        int held = Held();
        // The button for older lines stands at the far end of the window, so the window is
        // scrolled there before the click.
        Part(Friends, TalkPane + "/Transcript/Window").Object.GetComponent<ScrollView>()!.VerticalPosition = 1;
        _client.Click(Friends, TalkPane + "/Transcript/Window/Lines/Older");
        // One click brings twenty lines, no more and no fewer.
        _client.RunUntil(() => Held() == held + 20);
        // Send types into whatever has the focus, and the last click was elsewhere, so the field
        // is chosen again. The new line must then be the last one shown, although the window was
        // scrolled away from the end.
        _client.Click(Friends, TalkPane + "/Composer/Row/Field");
        Send("back to the end");
        _client.RunUntil(() => Lines(Friends, TalkPane + "/Transcript")[^1].Content == "back to the end");

        _other.Call(MsgId.CbBuildGroupTalk, new CB_BuildGroupTalkReq { TalkName = "<b>Crew" });
        // The last contact sync the founder has received is the one about his new group; earlier
        // ones tell of the friendship.
        long group = _other.Settle().All<BC_ContactTalkSync>(MsgId.CbContactTalkSync)[^1].Talks[0].TalkGuid;
        _other.Call(MsgId.CbGroupTalkInvite, new CB_GroupTalkInviteReq { TalkGuid = group, RecvGuid = Self.Guid });
        // The invitation comes as a link in the talk of the two friends, and joining takes a click
        // on it and a confirmation.
        ClickLastLink(Friends, TalkPane + "/Transcript");
        _client.Click(Prompt, "Panel/Buttons/Confirm");
        _client.RunUntil(() => Self.FriendMgr.GroupContacts.ContainsTalk(group));

        _client.Click(Friends, TalkPane + "/Buttons/First");
        // This button of the card puts the friend on the black list, which must also end the
        // friendship.
        _client.Click(Card, "Panel/Buttons/Button2");
        _client.Click(Prompt, "Panel/Buttons/Confirm");
        _client.RunUntil(() => Self.FriendMgr.Blacks.ContainsTalk(talk) && !Self.FriendMgr.Friends.ContainsTalk(talk));

        _client.Click(Friends, "Panel/Tabs/Groups");
        ClickFirst(Friends, "Panel/Page/List");
        _client.Click(Friends, TalkPane + "/Buttons/First");
        _client.Click(Group, "Panel/Remind/Switch");
        _client.RunUntil(() => !Self.FriendMgr.GetContactTalk(group)!.ChatMsgRemind);
        _other.Call(MsgId.CbDestoryGroupTalk, new CB_DestoryGroupTalkReq { TalkGuid = group });
        // The group's window is open when the founder dissolves the group, so it has to close by
        // itself.
        _client.RunUntil(() => !Views.GetViewActive(Group));
        Assert.Empty(_client.Errors);

        // Read and unread lines are added up, so a line counts the same before and after it is
        // read. A talk the client does not know counts as 0.
        int Held() => Self.FriendMgr!.GetContactTalk(talk) is { } open ? open.MsgHistory.Count + open.UnreadMsg.Count : 0;
    }

    [Fact]
    public void A_friends_line_is_told_also_from_outside_the_recent_talks_and_without_another_version()
    {
        // The first contact list has to be in before a talk is told by hand, so that the talk
        // comes as a change to it.
        _client.RunUntil(() => Self.FriendMgr!.Version > 0);
        var talk = new PbContactTalkSync { TalkGuid = 77, InFriends = true, Members = { new PbContactPerson { Guid = _other.RoleGuid, Nick = "Finn" } } };
        _client.OnServer((_, role) => role.Tell(MsgId.CbContactTalkSync, new BC_ContactTalkSync { Talks = { talk } }));
        _client.RunUntil(() => Self.FriendMgr!.Friends.Talks.Count == 1);
        // The screens get time to take in the new talk, so that the line sent next arrives alone,
        // with no change of the contact list to draw attention to it.
        _client.RunFrames(30);
        var line = new PbTalkChatMsgInfo { MsgIndex = 1, Sender = _other.RoleGuid, Content = new() { Text = "ahoy" } };
        _client.OnServer((_, role) => role.Tell(MsgId.CbContactChatSync, new BC_ContactChatSync { TalkGuid = 77, TotalMsgIndex = 1, ChatMsg = line }));

        _client.RunUntil(() => _client.NewsOf("Bottom/Friends") == "1");
        _client.Open("Bottom/Friends", Friends);
        // The pattern asks for exactly one line, so a line shown twice would fail as well.
        _client.RunUntil(() => Lines(Friends, TalkPane + "/Transcript") is [{ Content: "ahoy" }]);
        Assert.Empty(_client.Errors);
    }

    [Fact]
    public void A_friend_without_a_record_and_a_group_among_the_requests_break_no_window()
    {
        _client.RunUntil(() => Self.FriendMgr!.Version > 0);
        // This friend has no members at all, so the screens find no person to take a name or
        // picture from.
        var friend = new PbContactTalkSync { TalkGuid = 77, InFriends = true };
        var group = new PbContactTalkSync { TalkGuid = 78, TalkType = (int)ZqTalkType.GroupChat, TalkName = "Crew", InFriendApplys = true, AllowMemberInvite = true };
        _client.OnServer((_, role) => role.Tell(MsgId.CbContactTalkSync, new BC_ContactTalkSync { Talks = { friend, group } }));
        // The one piece of news is the group, which is flagged as a request; the friend adds
        // nothing to the count.
        _client.RunUntil(() => _client.NewsOf("Bottom/Friends") == "1");
        _client.Open("Bottom/Friends", Friends);
        _client.Click(Friends, "MEMBERS");
        _client.Await(Group, "Crew");
        Views.Hide(Group);
        // A group placed among the requests must not be offered the button that turns down a
        // person.
        Assert.Null(Find(Friends, "DECLINE"));
        Assert.Empty(_client.Errors);
    }

    [Fact]
    public void A_contact_shows_his_picture()
    {
        var finn = _client.Server.World.Roles.Inhabitants[0];
        Self.ChatWithStanger(finn.Guid);
        _client.RunUntil(() => Self.FriendMgr!.RecentContacts.Talks.Count == 1);
        _client.Open("Bottom/Friends", Friends);
        _client.Click(Friends, "Panel/Tabs/Talks");

        // The picture is loaded after the row appears. Until then the sprite is null or another
        // one, the comparison gives false and the wait goes on.
        _client.RunUntil(() => Rows(Friends, "Panel/Page/List/Grid") is [var cell]
            && cell.Find("Head")!.Object.GetComponent<Image>()!.Sprite?.Name.EndsWith(Path.GetFileName(finn.Photo)) == true);
        Assert.Empty(_client.Errors);
    }

    [Fact]
    public void A_talk_opens_itself_neither_over_a_chosen_one_nor_after_it_was_refused()
    {
        using RawClient ann = RawClient.Enter(_client.Server, "ann"), bob = RawClient.Enter(_client.Server, "bob");
        // This talk gives the player a row to choose while the one with Bob is still on its way.
        Self.ChatWithStanger(_other.RoleGuid);
        _client.AwaitAnswers();
        // The player chooses before the server has answered.
        lock (_client.Server.World.Sync)
        {
            // Showing the window for Bob asks the server for a talk with him. The lock holds the
            // answer back while the client goes on running frames, so the click surely comes
            // first.
            Views.Show(Friends, bob.RoleGuid);
            ClickFirst(Friends, "Panel/Page/List");
        }
        string chosen = _client.TextOf(Friends, TalkPane + "/Name");
        // The second row is Bob's talk. Ten more frames give it the chance to push the chosen one
        // aside, which it must not do.
        _client.RunUntil(() => Rows(Friends, "Panel/Page/List/Grid").Count == 2);
        _client.RunFrames(10);
        Assert.Equal(chosen, _client.TextOf(Friends, TalkPane + "/Name"));

        // Ann shuns the player, so the talk asked for by showing the window is refused. When she
        // starts one herself later, the window must no longer be waiting to open it.
        ann.Do(MsgId.CbAddBlack, new CB_AddBlackReq { Guid = Self.Guid });
        Views.Hide(Friends);
        Views.Show(Friends, ann.RoleGuid);
        _client.AwaitAnswers();
        ann.Do(MsgId.CbRemoveBlack, new CB_RemoveBlack { Guid = Self.Guid });
        ann.Do(MsgId.CbChatWithStanger, new CB_ChatWithStangerReq { TargetGuid = Self.Guid });
        long talk = ann.Do(MsgId.CbGetFriendData, new CB_GetFriendDataReq()).One<BC_GetFriendDataSync>(MsgId.CbFriendDataSync).AllTalks[0].TalkGuid;
        ann.Do(MsgId.CbContactChatReq, new CB_ContactChatReq { TalkGuid = talk, Content = new() { Text = "Hello!" } });
        _client.RunUntil(() => Rows(Friends, "Panel/Page/List/Grid").Count == 3);
        _client.RunFrames(10);
        // The third row has come, yet no talk is open: the wish ended with the refusal.
        Assert.False(Part(Friends, TalkPane).Object.IsActive);
    }

    [Fact]
    public void A_guild_mates_line_to_one_who_was_away_marks_the_guild()
    {
        _other.Do(MsgId.CbGuildCreate, new CB_GuildCreateReq { Name = "Corals" });
        Self.OnApplyGuild(Oxnyl.Server.Guild.Of(_client.Server.World.Roles.Find(_other.RoleGuid)!)!.Id);
        // The application is number 2 in the guild's news, and the president's answer has to name
        // that number.
        _client.RunUntil(() => _other.Settle().All<CB_GuildDynamicMsgResp>(MsgId.CbGuildDynamicMsg).Any(news => news.Msgs[0].MsgId == 2));
        _other.Call(MsgId.CbGuildApplyAnswer, new CB_GuildApplyAnswerReq { MsgId = 2, Agree = true });
        _client.RunUntil(() => Self.Guild != 0);
        // The role is taken from the server while Self can still be asked for it; it remains when
        // the player leaves the game and tells when he is gone.
        var role = _client.Server.World.Roles.Find(Self.Guid)!;

        NylGameCore.Instance!.SceneMgr.BackToChose();
        // Were he still online, the line would reach him at once and not as one that waited for
        // him.
        _client.RunUntil(() => !role.IsOnline);
        _other.Call(MsgId.CbGuildChat, new CB_GuildChatReq { TargetGuid = role.Guid, Content = "where are you?" });
        _other.Settle();
        _client.EnterLobby();

        _client.RunUntil(() => _client.NewsOf("Bottom/Guild") == "1");
        Assert.Empty(_client.Errors);
    }

    [Fact]
    public void Applications_to_two_guilds_are_told_apart_and_still_shown_when_the_window_is_opened_again()
    {
        const string Guilds = "Panel/Ranks/List/Grid";
        _other.Do(MsgId.CbGuildCreate, new CB_GuildCreateReq { Name = "Corals" });
        // The player is not welcome there.
        _other.Do(MsgId.CbGuildSetVipLimit, new CB_GuildSetVipLimitReq { VipLevel = 1 });
        _client.Open("Bottom/Guild", GuildView);
        _client.RunUntil(() => Rows(GuildView, Guilds).Count == 2);
        // The server answers neither before both are sent.
        lock (_client.Server.World.Sync)
        {
            // The first guild takes the application and the second refuses it for the VIP level.
            // With both under way at once, a refusal put down to the wrong guild would show in the
            // labels.
            foreach (string name in (string[])["Reef Rangers", "Corals"])
            {
                _client.Click(Apply(name).Object);
                _client.Run(0.5);
            }
        }
        _client.RunUntil(() => LabelOf("Reef Rangers") == "APPLIED");
        _client.AwaitAnswers();
        Assert.Equal("APPLY", LabelOf("Corals"));

        Views.Hide(GuildView);
        bool hasList = false;
        // The listener is added before the window opens, so the new list cannot slip by. Without
        // it the labels might be read from rows left over from the first opening.
        ZqNetWork.EntityDeal.Instance.AddCall(ZqNetWork.EntityEventType.FetchGuildRankTask, (_, _) => hasList = true);
        _client.Open("Bottom/Guild", GuildView);
        _client.RunUntil(() => hasList);
        _client.RunFrames(2);

        Assert.Equal(("APPLIED", "APPLY"), (LabelOf("Reef Rangers"), LabelOf("Corals")));
        Assert.Empty(_client.Errors);

        static string TextIn(Transform cell, string path) => cell.Find(path)!.Object.GetComponent<Text>()!.Content;
        // Rows are found by the guild's name, since their order may change; Single throws if the
        // name is missing or stands there twice.
        static Transform Apply(string guild) => Rows(GuildView, Guilds).Single(cell => TextIn(cell, "Name") == guild).Find("Apply")!;
        static string LabelOf(string guild) => TextIn(Apply(guild), "Label");
    }

    [Fact]
    public void A_guild_is_founded_joined_given_to_written_in_and_left()
    {
        _client.Open("Bottom/Guild", GuildView);
        _client.Click(GuildView, "Panel/Ranks/Found");
        _client.Await(AskText);
        // The two spaces become one, while the tag stays and is shown as written.
        Send("<b>Coral  Bay");
        _client.RunUntil(() => _client.TextOf(GuildView, "Panel/Hall/About/Name") == "<b>Coral Bay");
        _client.Click(GuildView, "Panel/Hall/Notice/Edit");
        _client.Await(AskText);
        Send("Meet at noon");
        _client.RunUntil(() => _client.TextOf(GuildView, "Panel/Hall/Notice/Words") == "Meet at noon");

        _other.Call(MsgId.CbGuildApply, new CB_GuildApplyReq { GuildId = Self.Guild });
        _client.RunUntil(() => _client.TextOf(GuildView, "Panel/Tabs/News/Mark/Count") == "1");
        _client.Click(GuildView, "Panel/Tabs/News");
        _client.Click(GuildView, "ACCEPT");
        Assert.Equal(Self.Guid, _other.ReadCall<CB_GuildApplyAnswerPush>(MsgId.CbGuildApplyAnswerPush).PresidentGuid);

        _client.Click(GuildView, "Panel/Tabs/Bag");
        // The first of the player's own things is given to the guild in the amount the prompt
        // proposes. That earns contribution and fills one cell of the shared bag.
        ClickFirst(GuildView, "Panel/Bag/Own");
        _client.Click(AskAmount, "Panel/Confirm");
        _client.RunUntil(() => Self.GuildContribution > 0 && Rows(GuildView, "Panel/Bag/Shared/Grid").Count == 1);

        _other.Call(MsgId.CbGuildChat, new CB_GuildChatReq { TargetGuid = Self.Guid, Content = "thanks" });
        _client.Click(GuildView, "Panel/Tabs/Members");
        _client.RunUntil(() => Rows(GuildView, "Panel/Members/List/Grid").Count == 2);
        // The second row is the other member. His line was sent before this talk was opened, so it
        // has to stand above the answer.
        _client.Click(Rows(GuildView, "Panel/Members/List/Grid")[1].Object);
        Send("welcome");
        _client.RunUntil(() => Lines(GuildView, MemberPane + "/Transcript").Select(line => line.Content).SequenceEqual(["thanks", "welcome"]));
        _client.Click(GuildView, MemberPane + "/Buttons/Second");
        _client.Click(Prompt, "Panel/Buttons/Confirm");
        _client.RunUntil(() => Rows(GuildView, "Panel/Members/List/Grid").Count == 1);

        _client.Click(GuildView, "Panel/Tabs/Hall");
        _client.Click(GuildView, "Panel/Hall/About/Leave");
        _client.Click(Prompt, "Panel/Buttons/Confirm");
        // The founder was the last member, so his guild is gone from the ranks and one row
        // remains. The click on APPLY below can therefore mean only that guild.
        _client.RunUntil(() => Self.Guild == 0 && Rows(GuildView, "Panel/Ranks/List/Grid").Count == 1);
        _client.Click(GuildView, "APPLY");
        _client.RunUntil(() =>
        {
            // Nobody at a screen answers for this guild; its answer takes time in the world, which
            // is hurried on with each look.
            _client.Server.World.Hurry(TimeSpan.FromSeconds(0.1));
            return _client.TextOf(GuildView, "Panel/Hall/About/Name") == "Reef Rangers";
        });
        Assert.Empty(_client.Errors);
    }

    /// <summary>
    /// Some rows are not lines of talk, such as the button for older ones. They lack the text
    /// component, yield null, and OfType drops them.
    /// </summary>
    static List<EmojiText> Lines(int view, string transcript) =>
        [.. Rows(view, transcript + "/Window/Lines").Select(line => line.Find("Words")?.Object.GetComponent<EmojiText>()).OfType<EmojiText>()];

    /// <summary>The key counts once the loading screen has gone.</summary>
    void OpenChat() => _client.RunUntil(() =>
    {
        // The key is pressed anew in each round. The three frames let the window appear before the
        // next look; otherwise a second press could reach the open, empty field and close it
        // again.
        _client.Input.Press(ControlKeys.Enter);
        _client.RunFrames(3);
        return Views.GetViewActive(Chat);
    });

    void Send(string text)
    {
        // The text goes to whatever has the focus. With an empty text only Enter is pressed, which
        // sends a waiting link or closes an empty chat.
        _client.Input.Type(text);
        _client.Input.Press(ControlKeys.Enter);
        _client.RunFrames(2);
    }

    void ClickFirst(int view, string list)
    {
        _client.RunUntil(() => Rows(view, list + "/Grid").Count > 0);
        _client.Click(Rows(view, list + "/Grid")[0].Object);
    }

    void ClickLastLink(int view, string transcript)
    {
        // Cells are recycled: the line may stand in another one once the talk has come to rest.
        bool HasCome() => Lines(view, transcript) is [.., { Links.Count: 1 }];
        _client.RunUntil(HasCome);
        _client.RunFrames(30);
        _client.RunUntil(HasCome);
        var line = Lines(view, transcript)[^1];
        // A link is part of a text and no object of its own, so the click goes to a place: the
        // middle of the link's first box, taken from the line's space to the world and from there
        // to pixels.
        _client.Click(Views.ViewCamera!.WorldToPixels(line.Transform.ToWorld(new Vector3(line.Links[0].boxes[0].Center, 0))));
    }
}
