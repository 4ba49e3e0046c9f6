/*
 * Keeps the running tweens in a list; each step moves them and drops those that are done or have
 * been taken into a sequence, which moves them itself.
 */
namespace Oxnyl.Engine;

/// <summary>Moves all tweens once a frame.</summary>
sealed class TweenRunner
{
    readonly List<Tween> _tweens = [];

    public void Add(Tween tween) => _tweens.Add(tween);

    public void Step(float seconds)
    {
        // Tweens added by a callback during the loop land behind this count, so they first move in
        // the next step.
        int count = _tweens.Count;
        int kept = 0;
        for (int i = 0; i < count; i++)
        {
            var tween = _tweens[i];
            if (tween.IsNested)
                continue;
            try
            {
                tween.Step(seconds);
            }
            catch (Exception e)
            {
                tween.Stop();
                Log.Exception(e);
            }
            if (!tween.IsDone)
                _tweens[kept++] = tween;
        }
        _tweens.RemoveRange(kept, count - kept);
    }

    public void ForEach(EngineObject target, Action<Tween> call)
    {
        for (int i = 0; i < _tweens.Count; i++)
        {
            if (_tweens[i].Concerns(target))
                call(_tweens[i]);
        }
    }
}
