using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>Leads a value from where it is to another one. Owner and accessors are apart, so that fixed accessors need no closure.</summary>
sealed class ValueTween<TOwner, T>(TOwner owner, Func<TOwner, T> read, Action<TOwner, T> write, T end, Func<T, T, float, T> blend, float seconds)
    : Tween(owner as EngineObject, seconds)
{
    T _start = default!;

    private protected override void Begin() => _start = read(owner);

    private protected override void Apply(float way) => write(owner, way == 1 ? end : blend(_start, end, way));
}

/// <summary>Turns on from where the object is.</summary>
sealed class TurnTween(Transform target, Vector3 angles, float seconds) : Tween(target, seconds)
{
    Quaternion _start;

    private protected override void Begin() => _start = target.LocalRotation;

    private protected override void Apply(float way) => target.LocalRotation = _start * Angles.ToRotation(angles * way);
}

/// <summary>Leads a position through equal jumps.</summary>
sealed class JumpTween(Transform target, bool isLocal, Vector3 end, float height, int count, float seconds) : Tween(target, seconds)
{
    Vector3 _start;

    private protected override void Begin() => _start = isLocal ? target.LocalPosition : target.Position;

    private protected override void Apply(float way)
    {
        float jump = way * Math.Max(1, count);
        jump = way >= 1 ? 0 : jump - MathF.Floor(jump);
        var position = Vector3.Lerp(_start, end, way) + new Vector3(0, 4 * height * jump * (1 - jump), 0);
        if (isLocal)
            target.LocalPosition = position;
        else
            target.Position = position;
    }
}

/// <summary>Throws a vector about its start value and leaves it there.</summary>
sealed class ShakeTween<TOwner>(
    TOwner owner, Func<TOwner, Vector3> read, Action<TOwner, Vector3> write, float seconds, Vector3 strength, int vibrato, float randomness, bool fadesOut)
    : Tween(owner as EngineObject, seconds)
{
    readonly Vector3[] _offsets = new Vector3[Math.Max(2, (int)(vibrato * seconds)) + 1];
    Vector3 _start;

    private protected override void Begin()
    {
        _start = read(owner);
        float angle = Random.Shared.NextSingle() * MathF.Tau;
        // First and last offset stay 0; each one between lies about opposite of the last.
        for (int i = 1; i < _offsets.Length - 1; i++)
        {
            float share = fadesOut ? 1 - i / (float)_offsets.Length : 1;
            float tilt = (Random.Shared.NextSingle() - 0.5f) * randomness * Angles.ToRadians;
            _offsets[i] = new Vector3(MathF.Cos(angle), MathF.Sin(angle), MathF.Sin(tilt)) * strength * share;
            angle += MathF.PI + (Random.Shared.NextSingle() * 2 - 1) * randomness * Angles.ToRadians;
        }
    }

    private protected override void Apply(float way)
    {
        float place = Math.Clamp(way, 0, 1) * (_offsets.Length - 1);
        int step = Math.Min((int)place, _offsets.Length - 2);
        write(owner, _start + Vector3.Lerp(_offsets[step], _offsets[step + 1], place - step));
    }
}
