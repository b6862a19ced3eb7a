using System.Numerics;

namespace Engine;

/// <summary>The pictures that particles, trails and lines are made of.</summary>
public enum ParticlePicture : byte
{
    Soft,
    Dot,
    Spark,
    Smoke,
    Star,
    Ring,
    Leaf,
    Shard,
    Flame,
    Solid,
}

public enum EmitterShape : byte
{
    Point,
    Sphere,

    /// <summary>Along the object's forward axis, opened by <see cref="ParticleSystem.Angle"/>.</summary>
    Cone,

    /// <summary>Flat around the object, outwards.</summary>
    Circle,

    Box,
}

/// <summary>So many particles at once, a number of times.</summary>
[Authored]
public sealed class Burst
{
    public float time;
    public Spread count = 10;
    public int cycles = 1;
    public float interval = 0.1f;
    public float probability = 1;
}

/// <summary>Emits many small pictures. It plays by itself when its object is shown.</summary>
public sealed class ParticleSystem : Component
{
    internal static readonly List<ParticleSystem> Active = [];
    private float clock, emitted;
    private Vector3 lastPosition;
    private bool emits;
    internal Particle[] Particles = new Particle[8];

    internal struct Particle
    {
        public Vector3 Position, Velocity;
        public float Age, Life, Size, Turn, Spin;
        public Color Color;
    }

    // What comes out.
    public float Rate { get; set; } = 10;
    public float RateOverDistance { get; set; }
    public List<Burst> Bursts { get; set; } = [];

    /// <summary>Seconds of one round.</summary>
    public float Duration { get; set; } = 1;
    public bool Loop { get; set; } = true;
    public float Delay { get; set; }
    public bool PlayOnShow { get; set; } = true;

    /// <summary>What the density setting makes of rate and bursts; 0 hides the effect.</summary>
    [NotAuthored] public float EmissionScale { get; set; } = 1;

    public EmitterShape Shape { get; set; }
    public float Radius { get; set; } = 0.2f;
    public float Angle { get; set; } = 20;
    public Vector3 Box { get; set; } = Vector3.One;

    // How a particle begins.
    public Spread Life { get; set; } = 1;
    public Spread Size { get; set; } = 0.2f;
    public Spread Speed { get; set; } = 1;
    public Spread Turn { get; set; }
    public Spread Spin { get; set; }
    public Color Color { get; set; } = Color.White;
    public Color? SecondColor { get; set; }

    // How it goes on.
    public Gradient? ColorOverLife { get; set; }
    public Curve? SizeOverLife { get; set; }
    public float Gravity { get; set; }
    public float Drag { get; set; }

    /// <summary>Particles move along with the object instead of staying behind.</summary>
    public bool IsLocal { get; set; }

    /// <summary>Goes on while the game's time stands still.</summary>
    public bool RealTime { get; set; }

    public ParticlePicture Picture { get; set; }
    public bool Additive { get; set; }

    /// <summary>Drawn out along the way it flies, by so many seconds.</summary>
    public float Stretch { get; set; }

    public int SortingOrder { get; set; }

    /// <summary>Which layers end a particle and are told by <see cref="Collided"/>.</summary>
    public LayerMask CollidesWith { get; set; } = LayerMask.None;

    public event Action<Hit>? Collided;

    [NotAuthored] public int Count { get; private set; }

    /// <summary>Still emitting, or particles are alive.</summary>
    public bool IsPlaying => emits || Count > 0;

    public void Play(bool withChildren = true)
    {
        emits = true;
        clock = -Delay;
        emitted = 0;
        lastPosition = Transform.Position;
        ForChildren(withChildren, static s => s.Play(false));
    }

    /// <summary>No new particles; those alive end by themselves.</summary>
    public void StopEmitting(bool withChildren = true)
    {
        emits = false;
        ForChildren(withChildren, static s => s.StopEmitting(false));
    }

    public void StopAndClear(bool withChildren = true)
    {
        emits = false;
        Count = 0;
        ForChildren(withChildren, static s => s.StopAndClear(false));
    }

    private void ForChildren(bool wanted, Action<ParticleSystem> action)
    {
        if (!wanted)
            return;
        foreach (var system in GetAllInChildren<ParticleSystem>())
            if (!ReferenceEquals(system, this))
                action(system);
    }

    protected override void Activated()
    {
        Active.Add(this);
        if (PlayOnShow)
            Play(false);
    }

    protected override void Deactivated()
    {
        Active.Remove(this);
        emits = false;
        Count = 0;
    }

    internal static void RunAll()
    {
        for (int i = 0; i < Active.Count; i++)
            Active[i].Advance(Active[i].RealTime ? Time.RealStep : Time.Step);
    }

    internal static void Reset() => Active.Clear();

    private void Advance(float step)
    {
        if (step <= 0)
            return;
        Move(step);
        if (emits)
            EmitByTime(step);
    }

    private void Move(float step)
    {
        int kept = 0;
        float slow = MathF.Max(0, 1 - Drag * step);
        for (int i = 0; i < Count; i++)
        {
            ref var p = ref Particles[i];
            p.Age += step;
            if (p.Age >= p.Life)
                continue;
            p.Velocity = (p.Velocity - new Vector3(0, Gravity * step, 0)) * slow;
            var next = p.Position + p.Velocity * step;
            if (Collided is not null && Physics.RayCast(p.Position, next - p.Position, out var hit, Vector3.Distance(next, p.Position), CollidesWith))
            {
                Collided(hit);
                continue;
            }
            p.Position = next;
            p.Turn += p.Spin * step;
            Particles[kept++] = p;
        }
        Count = kept;
    }

    private void EmitByTime(float step)
    {
        float before = clock;
        clock += step;
        if (clock < 0)
            return;
        foreach (var burst in Bursts)
            for (int cycle = 0; cycle < burst.cycles; cycle++)
                if (burst.time + cycle * burst.interval is var at && at >= MathF.Max(0, before) && at < clock && Rng.Value <= burst.probability)
                    Emit((int)MathF.Round(burst.count.Draw() * EmissionScale));
        var position = Transform.Position;
        emitted += (step * Rate + Vector3.Distance(position, lastPosition) * RateOverDistance) * EmissionScale;
        lastPosition = position;
        if (emitted >= 1)
        {
            Emit((int)emitted);
            emitted -= (int)emitted;
        }
        if (clock < Duration)
            return;
        if (Loop)
            clock -= Duration;
        else
            emits = false;
    }

    /// <summary>Makes particles at once, whether it plays or not.</summary>
    public void Emit(int count)
    {
        if (Count + count > Particles.Length)
            Array.Resize(ref Particles, Math.Max(Particles.Length * 2, Count + count));
        float scale = IsLocal ? 1 : Transform.Scale.X;
        for (int i = 0; i < count; i++)
        {
            var (place, direction) = Begin();
            if (!IsLocal)
                (place, direction) = (Transform.Point(place), Transform.Direction(direction));
            Particles[Count++] = new()
            {
                Position = place,
                Velocity = direction * (Speed.Draw() * scale),
                Life = MathF.Max(0.01f, Life.Draw()),
                Size = Size.Draw() * scale,
                Turn = Turn.Draw() * MathF.PI / 180,
                Spin = Spin.Draw() * MathF.PI / 180,
                Color = SecondColor is { } second ? Color.Lerp(Color, second, Rng.Value) : Color,
            };
        }
    }

    private (Vector3 Place, Vector3 Direction) Begin()
    {
        switch (Shape)
        {
            case EmitterShape.Sphere:
                var around = Rng.OnSphere();
                return (around * Radius * Rng.Value, around);
            case EmitterShape.Circle:
                var flat = Rng.OnCircle();
                return (new Vector3(flat.X, 0, flat.Y) * Radius, new(flat.X, 0, flat.Y));
            case EmitterShape.Cone:
                var across = Rng.InDisc();
                float spread = MathF.Tan(Angle * MathF.PI / 180);
                return (new(across.X * Radius, across.Y * Radius, 0), Vector3.Normalize(new(across.X * spread, across.Y * spread, 1)));
            case EmitterShape.Box:
                return (new Vector3(Rng.Value - 0.5f, Rng.Value - 0.5f, Rng.Value - 0.5f) * Box, Vector3.UnitY);
            default:
                return (Vector3.Zero, Rng.OnSphere());
        }
    }
}
