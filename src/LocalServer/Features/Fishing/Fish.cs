using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>
/// A fish in a pond. It swims just as the clients show it: straight on in the heading that they were last told, so that a curve is a row of small turns.
/// </summary>
public sealed class Fish : Monster
{
    /// <summary>Clients are told of a new heading once it differs by so many degrees.</summary>
    const float TurnStep = 3;

    /// <summary>And after so many seconds without one: whoever was cut off for a while has only old places.</summary>
    const float Repeat = 1;

    const float FleeingFactor = 3.2f;

    readonly Clock _clock;
    Course _course;
    Vector2 _place;
    DateTimeOffset _placedAt;
    float _swum, _untold;
    bool _flees;

    /// <param name="speed">Units a second.</param>
    public Fish(Species species, Course course, float speed, Clock clock)
        : base(new PbNpcInfo
        {
            MonsterUid = species.Row.UID,
            CampId = (int)species.Row.Camp,
            AttrInfo = new() { MaxHp = 1000, Hp = 1000, WalkSpd = (int)(speed * 1000), RunSpd = (int)(speed * FleeingFactor * 1000) },
        })
    {
        (Species, _course, _clock) = (species, course, clock);
        (_place, Heading, _placedAt) = (course.Start, course.Heading, clock.Now);
    }

    public Species Species { get; }

    public float Heading { get; private set; }

    public Vector2 Velocity => Course.Direction(Heading) * Speed;

    /// <summary>Where it is at this very moment, also between two ticks.</summary>
    public Vector2 Place => _place + Velocity * (float)(_clock.Now - _placedAt).TotalSeconds;

    /// <summary>Its course is over, and it moves away where no window shows it.</summary>
    public bool IsGone
    {
        get
        {
            var (offset, way, reach) = (_place - Pond.Middle, Velocity, Pond.Reach + new Vector2(Species.Row.Radius));
            return _swum >= _course.Length
                && ((MathF.Abs(offset.X) > reach.X && offset.X * way.X >= 0) || (MathF.Abs(offset.Y) > reach.Y && offset.Y * way.Y >= 0));
        }
    }

    float Speed => (_flees ? Info.AttrInfo.RunSpd : Info.AttrInfo.WalkSpd) / 1000f;

    public override PbNpcInfo Describe()
    {
        (Info.Positon, Info.Rotaion) = (Ground.InSpace(Place), new Vector3 { Y = Heading });
        return Info;
    }

    /// <summary>Goes on by so many seconds. True when clients are to be told where to.</summary>
    public bool Swim(float seconds)
    {
        (_place, _placedAt) = (_place + Velocity * seconds, _clock.Now);
        _swum += Speed * seconds;
        _untold += seconds;
        float wanted = _course.HeadingAfter(_swum);
        if (_untold < Repeat && MathF.Abs(wanted - Heading) < TurnStep && (wanted == Heading || _swum < _course.Length))
            return false;
        (Heading, _untold) = (wanted, 0);
        return true;
    }

    /// <summary>Where it will be after each of the next steps of so many seconds.</summary>
    public Vector2[] Ahead(float seconds, int steps) => _course.Ahead(_place, _swum, Speed * seconds, steps);

    /// <summary>Darts straight off; due right after <see cref="Swim"/>.</summary>
    public void Flee() => (_flees, _course, _swum) = (true, new Course(_place, Heading), 0);

    public CharacterRunResp Movement(bool swims = true) => new()
    {
        EntityId = Guid,
        Run = swims,
        Direction = Ground.InSpace(Course.Direction(Heading)),
        Postion = Ground.InSpace(Place),
        MoveMode = _flees ? ZqMoveMode.Run : ZqMoveMode.Walk,
    };

    /// <summary>Its end. A plain leaving would have the clients take it back to the place of its last turn.</summary>
    public MonsterDeadSync End() => new() { Guid = Guid, Postion = Ground.InSpace(Place), Dir = Heading };
}
