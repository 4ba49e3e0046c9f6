using Q7GameMessage;

namespace ZqNetWork;

/// <summary>
/// Tells a caller when the servers have dealt with all that he has asked of them. An answer has the number of its request, but many requests have none,
/// some refusals are silent, and the common error does not say what it refuses: so an echo follows each call, and what is still open at another one some
/// time later will not be answered any more. The game measures the line with echoes every second.
/// </summary>
public static class Requests
{
    /// <summary>How much later than the first echo the other one is sent. However the line stalls, the servers have had this time for their answer.</summary>
    const long Lateness = 2 * TimeSpan.TicksPerSecond;

    static readonly Stack<Call> _calls = new();
    static readonly List<Call> _open = [];
    static bool _isRefusal;

    /// <summary>
    /// Nobody waits longer, also if not even an echo comes. By then a line that has merely stalled counts as lost: the game gives it up after half a minute
    /// without a sign, and the servers after one, when only what they send still arrives.
    /// </summary>
    public static TimeSpan Limit { get; set; } = TimeSpan.FromSeconds(70);

    /// <summary>From here to <see cref="End"/> requests belong to this call, and not to one around it.</summary>
    public static void Begin() => _calls.Push(new Call());

    /// <param name="answered">Called once, after the frame's messages, with whether any of it was refused.</param>
    /// <returns>Whether anything was asked; otherwise nobody is called.</returns>
    public static bool End(Action<bool>? answered = null)
    {
        if (_calls.Pop() is not { IsSent: true } call || answered == null)
            return false;
        call.Answered = answered;
        call.NextEcho = DateTime.UtcNow.Ticks;
        call.Deadline = Environment.TickCount64 + (long)Limit.TotalMilliseconds;
        _open.Add(call);
        Gate.Instance.ClientRtt(call.NextEcho);
        return true;
    }

    internal static void OnSent(MsgId id, bool hasAnswer)
    {
        if (id == MsgId.CcTestRtt || !_calls.TryPeek(out var call))
            return;
        call.IsSent = true;
        if (hasAnswer)
            call.Awaited.Add(id);
    }

    /// <summary>The answer that is being handled is a refusal.</summary>
    public static void Refuse() => _isRefusal = true;

    internal static void OnReceived(MsgId id)
    {
        bool isRefusal = _isRefusal;
        _isRefusal = false;
        if (_open.Count == 0)
            return;
        if (id == MsgId.CcbCommonError)
            OnCommonError();
        else if (_open.Find(call => call.Awaited.Remove(id)) is { } call)
        {
            call.IsRefused |= isRefusal;
            // Nobody is sent anywhere then.
            if (isRefusal)
                call.Awaited.Remove(MsgId.CbPshEnterRoomResult);
            call.IsDone |= call.Awaited.Count == 0;
        }
    }

    /// <summary>Calls behind the first one without an echo have not been dealt with yet. One before it may still wait for a late answer.</summary>
    static void OnCommonError()
    {
        foreach (var call in _open)
        {
            if (call.HasEcho && call.IsDone)
                continue;
            call.IsDone = call.IsRefused = true;
            if (!call.HasEcho)
                return;
        }
    }

    /// <param name="sent">When the echo was sent; all that was sent before it has arrived.</param>
    internal static void OnEcho(long sent)
    {
        foreach (var call in _open)
        {
            if (call.NextEcho > sent)
                continue;
            call.IsDone |= call.HasEcho || call.Awaited.Count == 0;
            (call.HasEcho, call.NextEcho) = (true, DateTime.UtcNow.Ticks + Lateness);
        }
    }

    /// <summary>Nothing that was asked will be answered any more.</summary>
    internal static void OnLost()
    {
        _open.ForEach(call => call.IsDone = true);
        foreach (var call in _calls)
            call?.IsSent = false;
    }

    /// <summary>Calls back, once the messages have been handled.</summary>
    internal static void Update()
    {
        if (_open.Count == 0)
            return;
        var done = _open.FindAll(static call => call.IsDone || call.Deadline < Environment.TickCount64);
        _open.RemoveAll(done.Contains);
        foreach (var call in done)
        {
            try
            {
                call.Answered!(call.IsRefused);
            }
            catch (Exception e)
            {
                Failures.Report($"Requests \t{Failures.Whole(e)}");
            }
        }
    }

    sealed class Call
    {
        public readonly List<MsgId> Awaited = [];
        public Action<bool>? Answered;
        public bool IsSent, HasEcho, IsDone, IsRefused;
        public long Deadline;

        /// <summary>When the echo that it waits for is sent, or a later one.</summary>
        public long NextEcho;
    }
}
