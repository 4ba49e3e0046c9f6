using System.Diagnostics;

namespace Oxnyl.Server;

/// <summary>
/// Lets clients at the world one at a time, packet by packet. Of those that wait the next is he who has taken the least of its time lately, so who asks for
/// much keeps only himself waiting.
/// </summary>
sealed class Turns
{
    readonly Lock _sync = new();
    readonly PriorityQueue<TaskCompletionSource, long> _waiting = new();
    bool _isTaken;

    /// <summary>Does the server's own work, before that of any client.</summary>
    public async Task GoFirst(Action work)
    {
        await Begin(0);
        try
        {
            work();
        }
        finally
        {
            End();
        }
    }

    Task Begin(long since)
    {
        lock (_sync)
        {
            if (!_isTaken)
            {
                _isTaken = true;
                return Task.CompletedTask;
            }
            var turn = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
            _waiting.Enqueue(turn, since);
            return turn.Task;
        }
    }

    void End()
    {
        lock (_sync)
        {
            if (_waiting.TryDequeue(out var next, out _))
                next.SetResult();
            else
                _isTaken = false;
        }
    }

    /// <summary>One of those who take turns.</summary>
    public sealed class Share(Turns turns)
    {
        /// <summary>Work counts against it for a hundred times as long as it took, but not for more than a second.</summary>
        const int Weight = 100;

        /// <summary>When its work so far will have been forgotten.</summary>
        long _settled;

        public async Task<bool> Take(Func<bool> work)
        {
            _settled = Math.Max(_settled, Stopwatch.GetTimestamp());
            await turns.Begin(_settled);
            long start = Stopwatch.GetTimestamp();
            try
            {
                return work();
            }
            finally
            {
                long end = Stopwatch.GetTimestamp();
                _settled = Math.Min(_settled + Weight * (end - start), end + Stopwatch.Frequency);
                turns.End();
            }
        }
    }
}
