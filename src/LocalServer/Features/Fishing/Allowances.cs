/*
 * Meters free automatic fire at thirty minutes a day for each angler. A switch request at a table
 * sets the flag, each world tick charges its time to the flagged seats, and the flag falls at the
 * limit or when the seat is given up. The counters live on the Angler, so they outlast a seat
 * until the day's change clears them.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What begins anew for an angler each day: the energy of the envelopes, missions, drops, and the time of free automatic fire.</summary>
public sealed class Allowances : Feature
{
    static readonly TimeSpan _freeAutoAttack = TimeSpan.FromMinutes(30);

    readonly FishingRooms _rooms;

    public Allowances(GameWorld world)
        : base(world)
    {
        _rooms = world.Feature<FishingRooms>();
        _rooms.Standing += seat => seat.Angler.UsesFreeAutoAttack = false;
        World.DayChanged += Renew;
        World.Ticked += UseUp;
        Cell.On<CC_QueryFreeAutoAttackReq>(MsgId.CcQueryFreeAutoAttack, (call, _) => call.Reply(Describe(call.Role.Of<Angler>())));
        Cell.OnIn<CC_SwitchFreeAutoAttackReq>(FishingRooms.IsTable, MsgId.CcSwitchFreeAutoAttack, Switch);
    }

    /// <summary>
    /// The last tick may overshoot: 1795 seconds used plus a tick of 10 would leave -5, which is
    /// told as 0.
    /// </summary>
    static CC_QueryFreeAutoAttackResp Describe(Angler angler) =>
        new() { FreeInUse = angler.UsesFreeAutoAttack, LeftFreeTime = (int)Math.Max(0, (_freeAutoAttack - angler.FreeAutoAttackUsed).TotalSeconds) };

    static void Switch(Call call, CC_SwitchFreeAutoAttackReq request)
    {
        var angler = call.Role.Of<Angler>();
        // Once the half hour is gone, a request to switch on leaves it off.
        angler.UsesFreeAutoAttack = request.OnOff != 0 && angler.FreeAutoAttackUsed < _freeAutoAttack;
    }

    void UseUp(TimeSpan time)
    {
        foreach (var seat in _rooms.All.SelectMany(table => table.Taken).Where(seat => seat.Angler.UsesFreeAutoAttack))
        {
            seat.Angler.FreeAutoAttackUsed += time;
            seat.Angler.UsesFreeAutoAttack = seat.Angler.FreeAutoAttackUsed < _freeAutoAttack;
        }
    }

    void Renew()
    {
        // Roles without angler data are skipped. The flag is kept, so fire in use runs on into the
        // new allowance.
        foreach (var angler in Roles.All.Select(role => role.Find<Angler>()).OfType<Angler>())
        {
            (angler.Energy, angler.MissionsDone, angler.FreeAutoAttackUsed) = (0, 0, TimeSpan.Zero);
            angler.Drops.Clear();
        }
    }
}
