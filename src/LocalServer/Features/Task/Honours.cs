/*
 * Keeps each role's achievements and titles on its Shelf, together with the title it wears. A
 * score from Tally runs Achieve, which records the achievements now reached and passes their
 * titles to Grant. Grant puts the title on the shelf and, if it has a limit, sets a timer for
 * Expire. Wear is the one place that changes the worn title, for requests and expiry alike, and it
 * tells the room.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Achievements, and the titles that they and the ranks bring. Times are seconds since 1970; a title that lasts for ever expires at 0.</summary>
public sealed class Honours : Feature
{
    public Honours(GameWorld world)
        : base(world)
    {
        world.Feature<Tally>().Scored += Achieve;
        world.Feature<RoleCards>().Describing += (role, info) => info.TitleId = role.Of<Shelf>().Worn;
        Rooms.Describing += (role, _, info) => info.TitleId = role.Of<Shelf>().Worn;
        Rooms.DescribingSelf += (role, info) => info.TitleId = role.Of<Shelf>().Worn;
        Cell.On<CC_GetAchievementListReq>(MsgId.CcGetFinishedAchievementList,
            (call, _) => call.Reply(new CC_GetAchievementListResp { DataList = { call.Role.Of<Shelf>().Achievements.Values } }));
        Cell.On<CC_TitleListReq>(MsgId.CcGetFinishedTitleList,
            (call, _) => call.Reply(new CC_TitleListResp { DataList = { call.Role.Of<Shelf>().Titles.Values } }));
        Cell.On<CC_TitleOperateReq>(MsgId.CcTitleOperat, Operate);
    }

    /// <summary>One that he has already lasts from now on.</summary>
    public void Grant(Role role, int titleId)
    {
        // An id without a row is ignored, so Achieve can pass on a row's title unchecked.
        if (Tables.Row<Config_Title>(titleId) is not { } row)
            return;
        var lasts = TimeSpan.FromDays(row.Days);
        // Each grant makes a new object, even for a title already held, because Expire tells an
        // old grant from the present one by its identity.
        var title = role.Of<Shelf>().Titles[titleId] =
            new PbTitleData { Uid = titleId, FinishTime = Clock.Seconds, ExpiryTime = row.Days > 0 ? (int)(Clock.Now + lasts).ToUnixTimeSeconds() : 0 };
        role.Tell(MsgId.CcTitleFinished, new CC_TitleFinished { UidList = { titleId } });
        if (row.Days > 0)
            Clock.After(lasts, () => Expire(role, title));
    }

    static void Expire(Role role, PbTitleData title)
    {
        var shelf = role.Of<Shelf>();
        // A title of 7 days granted again on day 3 has two timers. The one of day 7 finds another
        // object here and does nothing; the one of day 10 removes the title.
        if (!ReferenceEquals(shelf.Titles.GetValueOrDefault(title.Uid), title))
            return;
        shelf.Titles.Remove(title.Uid);
        role.Tell(MsgId.CcTitleExpired, new CC_TitleExpired { UidList = { title.Uid } });
        // A title that has run out must not stay on show, so it is taken off as well.
        if (shelf.Worn == title.Uid)
            Wear(role, 0);
    }

    /// <summary>A refusal has no reply: one without a title would read as taking it off.</summary>
    static void Operate(Call call, CC_TitleOperateReq request)
    {
        // The id 0 needs no title on the shelf, as it takes off the one worn.
        if (request.TitleUid != 0 && !call.Role.Of<Shelf>().Titles.ContainsKey(request.TitleUid))
        {
            call.Player.ShowError(GoalError.NoSuchTitle);
            return;
        }
        call.Reply(new CC_TitleOperateResp { TitleUid = request.TitleUid });
        Wear(call.Role, request.TitleUid);
    }

    static void Wear(Role role, int titleId)
    {
        // The assignment inside the message stores the title and sends the same value.
        role.TellRoom(MsgId.CcTitleIdSync, new CC_TitleIdSync { TitleId = role.Of<Shelf>().Worn = titleId });
    }

    void Achieve(Role role, Score score)
    {
        var done = role.Of<Shelf>().Achievements;
        foreach (var row in Tables.Rows<Config_Achievement>())
        {
            // The score only says which goal has moved; what decides is the role's total for it.
            // The check of done keeps an achievement from being told, and its title granted, a
            // second time.
            if (row.Goal != score.Kind || done.ContainsKey(row.UID) || Tally.Total(role, row.Goal) < row.Amount)
                continue;
            done[row.UID] = new PbAchievementData { Uid = row.UID, FinishTime = Clock.Seconds };
            role.Tell(MsgId.CcAchievementFinished, new CC_AchievementFinished { UidList = { row.UID } });
            Grant(role, row.Title);
        }
    }

    sealed class Shelf
    {
        public Dictionary<int, PbAchievementData> Achievements { get; } = [];

        public Dictionary<int, PbTitleData> Titles { get; } = [];

        /// <summary>
        /// The id of the title shown to others, or 0 for none.
        /// </summary>
        public int Worn { get; set; }
    }
}
