/*
 * Sends each guild message to a fresh avatar by its number and bytes, then checks two things
 * together: the event raised, with its arguments as text, and the avatar's guild, contribution and
 * president afterwards. The table of cases holds one row for each situation, and a single loop
 * runs them all. HeardEvents does the listening, and must be set up before the message is
 * delivered.
 */
using Google.Protobuf;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Social;

/// <summary>What the scripts are told of guilds, and what the avatar keeps. It begins in guild 42 of president 9, having given 100.</summary>
public sealed class GuildEventTests
{
    /// <summary>
    /// Guild, contribution and president, in the order in which the assertion below writes them.
    /// </summary>
    const string Kept = "42 100 9", None = "0 0 0";

    [Fact]
    public void Each_message_raises_its_event_and_changes_only_what_it_is_about()
    {
        // The values all differ, so a mix-up of two fields would show. The avatar takes
        // Contribution, 1, and not SelfContribution, 10.
        var summary = new CB_GuildSummaryResp
        {
            Contribution = 1,
            GuildPresidentName = "Isla",
            MemberCnt = 3,
            MemberMaxCnt = 4,
            Notice = "notice",
            Declaration = "declaration",
            VipLevelLimit = 7,
            Wealth = 8,
            GuildName = "Reef",
            SelfContribution = 10,
            GuildId = 42,
        };
        // Two rows share this text, as the event is the same for any guild. Only the summary of
        // the avatar's own guild, 42, changes its contribution, from 100 to 1; that of guild 7
        // leaves it alone.
        const string Summary = "SummaryGuildTask 1, Isla, 3, 4, notice, declaration, 7, 8, Reef";
        (int Id, IMessage Message, string Event, string Guild)[] cases =
        [
            (40910, new CB_GuildCreateResp { Ret = 5 }, "CreateGuildTask 5", Kept),
            (40911, new CB_GuildLeaveResp(), "LeaveGuildTask 0", None),
            (40911, new CB_GuildLeaveResp { Ret = 5 }, "LeaveGuildTask 5", Kept),
            (40912, new CB_GuildFetchRankListResp { Type = 1, Data = { new PbGuildRankData { Rank = 2 } } },
                """FetchGuildRankTask 1, [ { "rank": 2 } ]""", Kept),
            (40913, summary, Summary, "42 1 9"),
            (40913, new CB_GuildSummaryResp(summary) { GuildId = 7 }, Summary, Kept),
            (40914, new CB_GuildEditNoticeResp { Ret = 5 }, "EditNoticeGuildTask 5", Kept),
            (40915, new CB_GuildEditDeclarationResp { Ret = 5 }, "DeclarationGuildTask 5", Kept),
            (40916, new CB_GuildSetVipLimitResp { Ret = 5 }, "SetVipLimitGuildTask 5", Kept),
            (40917, new CB_GuildFetchMemberListResp(), "FetchMemberListTask [ ]", Kept),
            (40918, new CB_GuildSearchMemberResp { Member = new() { Level = 2 } }, """SearchMemberGuildTask { "level": 2 }""", Kept),
            (40918, new CB_GuildSearchMemberResp(), "SearchMemberGuildTask none", Kept),
            (40919, new CB_GuildKickOutRep { Ret = 5 }, "KickOutGuildTask 5", Kept),
            (40920, new CB_GuildBagResp(), "BagGuildTask [ ]", Kept),
            (40921, new CB_GuildDynamicMsgResp(), "DynamicMsgGuildTask [ ]", Kept),
            (40921, new CB_GuildDynamicMsgResp { Push = true }, "PushGuildDynamicMsgTask [ ]", Kept),
            (40922, new CB_GuildPresentResp { Ret = 5 }, "PresentGuildTask 5", Kept),
            (40923, new CB_GuildApplyResp { Ret = 5 }, "ApplyGuildTask 5", Kept),
            (40924, new CB_GuildApplyAnswerResp { Ret = 5 }, "ApplyAnswerGuildTask 5", Kept),
            (40925, new CB_GuildChatResp { Ret = 5, Content = "hi" }, "GuildChatTask 5, hi", Kept),
            (40926, new CB_GuildChatPullResp { Ret = 5, TargetGuid = 6, TargetNick = "Kai", TargetHeadImgUrl = "url" },
                "GuildChatPull 5, 6, Kai, url, [ ]", Kept),
            (40927, new CB_GuildChatPush { SourceGuid = 6, SourceNick = "Kai", SourceHeadImgUrl = "url" }, "GuildChatPush 6, Kai, url, [ ]", Kept),
            (40928, new CB_GuildApplyAnswerPush { GuildId = 43, PresidentGuid = 8 }, "ApplyAnswerPushTask 43, 8", "43 100 8"),
            (40929, new CB_GuildKickOutPush { TargetGuid = 2 }, "GuildKickOutPushTask 2", Kept),
            (40929, new CB_GuildKickOutPush { TargetGuid = 1 }, "GuildKickOutPushTask 1", None),
        ];
        foreach (var (id, message, expected, guild) in cases)
        {
            // Listens to events 299 to 319 at once, so that a message which raised a second one
            // among them would fail the test.
            using var heard = new HeardEvents([.. Enumerable.Range(299, 21).Select(number => (EntityEventType)number)]);
            // A new avatar for each row keeps one case from touching the next. Its Guid decides
            // the kick-out pushes: target 2 is somebody else, target 1 is this player, who loses
            // the guild.
            var self = new Avatar(ZqAvatarType.Self) { Guid = 1, Guild = 42, GuildContribution = 100, GuildPresident = 9 };
            // Going in as number and bytes puts the choice of handler and the parsing to the test,
            // too.
            self.ClientEntityRPC(id, message.ToByteString());
            Assert.Equal((expected, guild), (Assert.Single(heard.Events), $"{self.Guild} {self.GuildContribution} {self.GuildPresident}"));
        }
    }
}
