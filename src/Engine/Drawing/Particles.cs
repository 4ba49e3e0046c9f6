using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// Many small pictures that rise, fly apart or sparkle: bubbles, bursts, coins. Lengths are in units of the object, so that one template
/// serves the scene and the interface at different scales. Once running it allocates nothing.
/// </summary>
public sealed class Particles : Visual, IFrameStep, ITextured
{
    Particle[] _particles = [];
    int _count;
    float _age;
    float _due;
    bool _begins;

    /// <summary>Without one, plain squares.</summary>
    [Setting]
    public Sprite? Sprite { get; set; }

    /// <summary>New ones in a second.</summary>
    [Setting]
    public float Rate { get; set; }

    /// <summary>How many appear at once at the beginning.</summary>
    [Setting]
    public int Burst { get; set; }

    /// <summary>Seconds until no new ones appear, or until the burst comes again if it loops.</summary>
    [Setting]
    public float Duration { get; set; } = 1;

    [Setting]
    public bool Loops { get; set; }

    [Setting]
    public bool PlaysOnWake { get; set; } = true;

    /// <summary>Begins as if it had been running for a whole lifetime.</summary>
    [Setting]
    public bool BeginsFull { get; set; }

    [Setting]
    public int Most { get; set; } = 100;

    /// <summary>Least and greatest seconds to live.</summary>
    [Setting]
    public Vector2 Lifetime { get; set; } = new(1, 1.5f);

    /// <summary>The box around the object in which they appear.</summary>
    [Setting]
    public Vector3 Area { get; set; }

    [Setting]
    public Vector3 Direction { get; set; } = Vector3.UnitY;

    /// <summary>How far they stray from the direction in degrees; 180 is every way.</summary>
    [Setting]
    public float Spread { get; set; }

    /// <summary>Keeps the straying within the plane of the picture.</summary>
    [Setting]
    public bool IsFlat { get; set; } = true;

    /// <summary>Least and greatest speed in units a second.</summary>
    [Setting]
    public Vector2 Speed { get; set; } = new(1, 2);

    /// <summary>What pulls on them, in units a second squared.</summary>
    [Setting]
    public Vector3 Pull { get; set; }

    /// <summary>The part of their speed that they lose in a second.</summary>
    [Setting]
    public float Drag { get; set; }

    /// <summary>How far they swing from side to side.</summary>
    [Setting]
    public float Wobble { get; set; }

    /// <summary>Least and greatest size.</summary>
    [Setting]
    public Vector2 Size { get; set; } = new(0.2f, 0.4f);

    /// <summary>Factors for the size at the beginning and at the end of a life.</summary>
    [Setting]
    public Vector2 Growth { get; set; } = Vector2.One;

    /// <summary>The colour that they have at the end; for most of their life they keep close to <see cref="Visual.Color"/>.</summary>
    [Setting]
    public Color EndColor { get; set; } = Color.Clear;

    /// <summary>Degrees a second to either side.</summary>
    [Setting]
    public float Spin { get; set; }

    /// <summary>Turns about the upright axis of the picture, as a tossed coin does, this often a second.</summary>
    [Setting]
    public float Flip { get; set; }

    /// <summary>Adds light in place of covering.</summary>
    [Setting]
    public bool Glows { get; set; }

    public bool IsPlaying { get; private set; }

    public int Count => _count;

    /// <summary>Begins anew in the next frame pass, so that the object may still be put into its place.</summary>
    public void Play()
    {
        IsPlaying = _begins = true;
        _age = 0;
        _due = 0;
    }

    /// <summary>No new ones appear; those that fly live on.</summary>
    public void Stop() => IsPlaying = _begins = false;

    public void Clear() => _count = 0;

    public void Emit(int count)
    {
        if (_particles.Length < Most)
            Array.Resize(ref _particles, Most);
        count = Math.Min(count, Most - _count);
        if (count <= 0)
            return;
        ref readonly var toWorld = ref Transform.ToWorldMatrix;
        var forward = Direction.LengthSquared() > 0 ? Vector3.Normalize(Direction) : Vector3.UnitY;
        for (int i = 0; i < count; i++)
        {
            var place = new Vector3(Either(), Either(), Either()) * Area / 2;
            var velocity = Stray(forward) * Between(Speed);
            _particles[_count++] = new Particle
            {
                Position = Vector3.Transform(place, toWorld),
                Velocity = Vector3.TransformNormal(velocity, toWorld),
                Life = 1 / MathF.Max(0.01f, Between(Lifetime)),
                Size = Between(Size),
                Angle = Spin == 0 ? 0 : Random.Shared.NextSingle() * MathF.Tau,
                Spin = Either() * Spin * Angles.ToRadians,
                Phase = Random.Shared.NextSingle() * MathF.Tau,
            };
        }
    }

    public void OnFrame()
    {
        if (_begins)
            Begin();
        if (IsPlaying || _count > 0)
            Step(World.Current.Time.Delta);
    }

    public void SetMainTexture(Sprite picture) => Sprite = picture;

    public override void Draw(Painter painter)
    {
        if (_count == 0)
            return;
        var sprite = Sprite.OrNone();
        var eye = painter.Camera.Transform;
        var (right, up) = (eye.Right, eye.Up);
        float scale = Scale;
        float aspect = sprite == null ? 1 : sprite.Size.Y / sprite.Size.X;
        int done = 0;
        while (done < _count)
        {
            // In portions that the painter's indices can count.
            int portion = Math.Min(_count - done, 4096);
            var vertices = painter.Take(sprite?.Texture, portion * 4, portion * 6, out var indices, out int first);
            for (int i = 0; i < portion; i++)
            {
                ref readonly var particle = ref _particles[done + i];
                float half = particle.Size * (Growth.X + (Growth.Y - Growth.X) * particle.Age) * scale / 2;
                var (sin, cos) = MathF.SinCos(particle.Angle);
                var across = (right * cos + up * sin) * half;
                var upwards = (up * cos - right * sin) * (half * aspect);
                if (Flip > 0)
                    across *= MathF.Cos(particle.Phase + particle.Age / particle.Life * Flip * MathF.Tau);
                uint color = painter.Bytes(Color.Lerp(Color, EndColor, particle.Age * particle.Age));
                if (Glows)
                    color &= 0xffffff;
                var at = particle.Position + right * (Wobble * scale * MathF.Sin(particle.Phase + particle.Age * 9));
                vertices[i * 4] = new Vertex(at - across + upwards, Vector2.Zero, color);
                vertices[i * 4 + 1] = new Vertex(at + across + upwards, Vector2.UnitX, color);
                vertices[i * 4 + 2] = new Vertex(at + across - upwards, Vector2.One, color);
                vertices[i * 4 + 3] = new Vertex(at - across - upwards, Vector2.UnitY, color);
                Painter.SetQuad(indices.Slice(i * 6, 6), first + i * 4);
            }
            done += portion;
        }
    }

    protected override void OnEnabled()
    {
        if (PlaysOnWake)
            Play();
    }

    protected override void OnDisabled()
    {
        IsPlaying = false;
        Clear();
    }

    float Scale => Transform.ToWorldMatrix.GetRow(1).AsVector3().Length();

    void Begin()
    {
        _begins = false;
        Emit(Burst);
        for (float time = 0; BeginsFull && time < Lifetime.Y; time += 0.1f)
            Step(0.1f);
    }

    void Step(float seconds)
    {
        ref readonly var toWorld = ref Transform.ToWorldMatrix;
        var pull = Vector3.TransformNormal(Pull, toWorld) * seconds;
        float kept = MathF.Max(0, 1 - Drag * seconds);
        for (int i = _count - 1; i >= 0; i--)
        {
            ref var particle = ref _particles[i];
            particle.Age += seconds * particle.Life;
            if (particle.Age >= 1)
            {
                _particles[i] = _particles[--_count];
                continue;
            }
            particle.Velocity = (particle.Velocity + pull) * kept;
            particle.Position += particle.Velocity * seconds;
            particle.Angle += particle.Spin * seconds;
        }
        if (!IsPlaying)
            return;
        _age += seconds;
        if (_age >= Duration)
        {
            IsPlaying = Loops;
            _age = 0;
            if (Loops)
                Emit(Burst);
        }
        _due += Rate * seconds;
        if (_due < 1)
            return;
        Emit((int)_due);
        _due %= 1;
    }

    Vector3 Stray(Vector3 direction)
    {
        if (Spread == 0)
            return direction;
        float angle = Either() * Spread * Angles.ToRadians;
        var axis = IsFlat ? Vector3.UnitZ : new Vector3(Either(), Either(), Either());
        return axis.LengthSquared() < 1e-4f ? direction : Vector3.Transform(direction, Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), angle));
    }

    static float Either() => Random.Shared.NextSingle() * 2 - 1;

    static float Between(Vector2 range) => range.X + (range.Y - range.X) * Random.Shared.NextSingle();

    struct Particle
    {
        public Vector3 Position, Velocity;

        /// <summary>From 0 to 1.</summary>
        public float Age;

        /// <summary>The part of its life that a second takes.</summary>
        public float Life;
        public float Size, Angle, Spin, Phase;
    }
}
