/*
 * Start runs a routine to its first wait at once and lists it only if it is unfinished. World then
 * calls RunFrame and, after drawing, RunEndOfFrame; each steps only the routines whose kind of
 * wait belongs to its pass.
 */
using System.Collections;

namespace Oxnyl.Engine;

/// <summary>Runs all routines: a step each frame between the frame passes and the late passes.</summary>
sealed class RoutineRunner
{
    readonly List<Routine> _routines = [];

    public Routine Start(Component owner, IEnumerator steps)
    {
        var routine = new Routine(owner, steps);
        if (!owner.Exists())
        {
            routine.Stop();
            return routine;
        }
        (owner.Routines ??= []).Add(routine);
        routine.Step(World.Current.Time);
        if (!routine.IsDone)
            _routines.Add(routine);
        return routine;
    }

    public void RunFrame() => Run(endOfFrame: false);

    public void RunEndOfFrame() => Run(endOfFrame: true);

    void Run(bool endOfFrame)
    {
        var time = World.Current.Time;
        int count = _routines.Count;
        int kept = 0;
        for (int i = 0; i < count; i++)
        {
            var routine = _routines[i];
            if (routine.WaitsForEndOfFrame == endOfFrame)
                routine.Step(time);
            if (!routine.IsDone)
                _routines[kept++] = routine;
        }
        // Routines started during the pass were appended behind the first count entries; they were
        // not stepped here and slide down behind the kept ones.
        _routines.RemoveRange(kept, count - kept);
    }
}
