/*
 * Runs the catching of units in a room that holds a Hunt. Describe tells the player which targets
 * are left, and Catch checks one use of a target, records it and pays chips at the end. Both share
 * the room's Hunt, and both reach the time limit through Deadline, which starts the clock on its
 * first call.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Playing a custom scene: its units are the room's targets, and to use one is to catch it. Who has them all gets common chips.</summary>
public sealed class Hunting : HomeFeature
{
    /// <summary>
    /// Whole chips are paid: a total score of 80 gives 80 / 25 = 3, and the rest is dropped.
    /// </summary>
    const int ScoreAChip = 25;

    public Hunting(GameWorld world)
        : base(world)
    {
        Cell.On<CC_GetCustomTriggerReq>(MsgId.CcGetCustomTriggers, (call, _) => Describe(call));
        // The room test guarantees the Hunt that is read here. An interaction that is no use
        // passes null, which is no refusal.
        Cell.OnIn<CC_PlayerActNormalInteractReq>(room => room.Find<Hunt>() != null, MsgId.CcPlayerActNormalInteract, (call, request) =>
            call.ShowIfRefused(request.IsUse ? Catch(call.Role, call.Role.Room!.Of<Hunt>(), request.TargetId) : null));
    }

    /// <summary>
    /// Totals are summed afresh from the lists; added is just the gain of this step, 0 when merely
    /// describing.
    /// </summary>
    static void ShowScore(Role role, Hunt hunt, int added) => role.Push(MsgId.CcCustomSceneScoreSync,
        new CC_CustomSceneScoreSync { TotalScore = hunt.Caught.Sum(unit => unit.Score), AddScore = added, MaxScore = hunt.Units.Sum(unit => unit.Score) });

    /// <summary>The clock of a race begins when the player first learns where things are.</summary>
    void Describe(Call call)
    {
        var hunt = call.Role.Room?.Find<Hunt>();
        // Units are numbered before the caught ones are filtered out, so ids stay the same: with
        // the second of three caught, 1 and 3 remain. Catch relies on this when it looks up target
        // - 1.
        call.Reply(new CC_GetCustomTriggerResp
        {
            CustomTriggers = { hunt?.Units.Index().Where(unit => !hunt.Caught.Contains(unit.Item)).Select(unit => unit.Item.Trigger(unit.Index + 1)) ?? [] },
        });
        if (hunt == null)
            return;
        ShowScore(call.Role, hunt, 0);
        if (hunt.IsRace)
            call.Role.Push(MsgId.CbRoomEndTime,
                new BC_RoomEndTimeSync { SceneId = call.Role.Room!.SceneId, RemainTime = (Deadline(hunt) - Clock.Now).TotalSeconds });
    }

    /// <summary>
    /// Sets the end once and returns the same moment afterwards, so asking again for the triggers
    /// gains no time.
    /// </summary>
    DateTimeOffset Deadline(Hunt hunt) => hunt.EndsAt ??= Clock.Now.AddSeconds(Value(HomeConstant.RaceSeconds));

    Enum? Catch(Role role, Hunt hunt, int target)
    {
        // An id out of range gives null here, and Left shuts out scenery and what is already
        // caught.
        if (hunt.Units.ElementAtOrDefault(target - 1) is not { } unit || !hunt.Left.Contains(unit))
            return HomeError.NoSuchPiece;
        if (hunt.IsRace && Clock.Now > Deadline(hunt))
            return HomeError.TimeIsUp;
        if (!Placed.Reaches(role, unit.At, unit.Radius))
            return HomeError.TooFar;
        // Left still counts the guardian himself, so more than 1 means that others remain.
        if (unit.Row.Type == CustomUnitType.Guardian && hunt.Left.Count() > 1)
            return HomeError.GuardianLast;
        hunt.Caught.Add(unit);
        role.Tell(MsgId.CcPlayerActNormalInteract, new CC_PlayerActNormalInteractSync
        {
            InteractData = { new PbNormalInteractInfo { TargetId = target, RoleList = { role.Guid } } },
        });
        // Relies on the unit having been added to Caught above, or the last catch would not be
        // seen as the last. A trial pays nothing.
        if (!hunt.IsTrial && !hunt.Left.Any())
            World.Feature<UnitItems>().AddChips(role, hunt.Caught.Sum(caught => caught.Score) / ScoreAChip);
        ShowScore(role, hunt, unit.Score);
        return null;
    }
}
