using System.Numerics;

namespace Engine;

/// <summary>Images for particles, trails and lines.</summary>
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
    Drop,
    Rune,

    /// <summary>A cross, for healing.</summary>
    Cross,
    Bolt,
    Feather,
    Bubble,

    /// <summary>A star with eight uneven points.</summary>
    Burst,

    /// <summary>A stroke, pointed at both ends.</summary>
    Cut,

    /// <summary>A cloud of four round lumps, lit from above.</summary>
    Puff,
    Coin,
    Blob,

    /// <summary>A flame with three tongues.</summary>
    Lick,

    /// <summary>A blunt head with a long tail, for particles with <see cref="ParticleSystem.Stretch"/>.</summary>
    Streak,
    Snow,

    /// <summary>A curl of mist.</summary>
    Wisp,

    /// <summary>Four strokes side by side.</summary>
    Claws,

    /// <summary>An upright beam that ends in a point.</summary>
    Ray,
    Crescent,
}

public enum EmitterShape : byte
{
    Point,
    Sphere,

    /// <summary>A cone around the object's forward axis. <see cref="ParticleSystem.Angle"/> sets its width.</summary>
    Cone,

    /// <summary>A flat circle around the object. The particles move outward.</summary>
    Circle,

    Box,
}

/// <summary>A number of particles that are emitted at the same moment, once or repeatedly.</summary>
[Authored]
public sealed class Burst
{
    public float time;
    public Spread count = 10;
    public int cycles = 1;
    public float interval = 0.1f;
    public float probability = 1;
}

/// <summary>
/// Emits particles, which are images or models. Starts when its object is activated, unless <see cref="PlayOnShow"/> is off. With <see cref="Ink"/> and <see
/// cref="Heart"/>, all particles merge into one drawn shape.
/// </summary>
public sealed class ParticleSystem : Component
{
    /// <summary>Number of outlined particles above which fewer new ones are emitted, and the number at which the reduction is greatest.</summary>
    private const int FewOutlined = 90, ManyOutlined = 360;

    /// <summary>Share of new particles that is still emitted at the greatest reduction.</summary>
    private const float ShareWhenFull = 0.4f;

    /// <summary>In units: maximum distance to the floor below the object, and distance the object can move before the floor is searched for again.</summary>
    private const float FloorDistance = 25, FloorStep = 1;

    private static readonly LayerMask floors = LayerMask.Of(Layer.Ground);

    /// <summary>Number of outlined particles that are alive in all systems.</summary>
    private static int outlinedCount;

    internal static readonly List<ParticleSystem> Active = [];

    private static readonly Random random = Rng.Looks;
    private float clock, emitted;
    private Vector3 lastPosition;
    private (Vector3 Under, float Height, bool IsLand)? floor;
    private bool emits;
    [Authored] private string model = "";
    private Mesh? mesh;
    internal Particle[] Particles = [];

    internal struct Particle
    {
        public Vector3 Position, Velocity;

        /// <summary>For models: the direction of flight, or the axis around which the model tumbles.</summary>
        public Vector3 Axis;
        public float Age, Life, Size, Turn, Spin;

        /// <summary>World height of the ground below the point where the particle started.</summary>
        public float Ground;
        public bool Lies;
        public Color Color;
    }

    public bool Emission { get; set; } = true;

    /// <summary>Particles per second. A curve covers the <see cref="Duration"/>.</summary>
    public Spread Rate { get; set; } = 10;

    /// <summary>Particles for each unit that the object moves.</summary>
    public Spread RateOverDistance { get; set; }
    public List<Burst> Bursts { get; set; } = [];

    /// <summary>Number of particles emitted at the start of each cycle. Use this instead of <see cref="Bursts"/> if there is only one burst.</summary>
    public Spread Pieces
    {
        get => Bursts is [{ time: 0, cycles: 1, probability: 1 } only] ? only.count : 0;
        set
        {
            if (value is not { IsConstant: true, Min: 0 })
                Bursts = [new() { count = value }];
        }
    }

    /// <summary>Maximum number of particles that are alive at the same time.</summary>
    public int Most { get; set; } = 400;

    /// <summary>Length of a cycle in seconds.</summary>
    public float Duration { get; set; } = 1;
    public bool Loop { get; set; } = true;
    public float Delay { get; set; }
    public bool PlayOnShow { get; set; } = true;

    /// <summary>Factor for the rate and the bursts. 0 emits nothing.</summary>
    [NotAuthored] public float EmissionScale { get; set; } = 1;

    /// <summary>Maximum lifetime of a particle in seconds, even if <see cref="Life"/> is longer.</summary>
    [NotAuthored] public float MaxLife { get; set; } = float.PositiveInfinity;

    public EmitterShape Shape { get; set; }
    public float Radius { get; set; } = 0.2f;
    public float Angle { get; set; } = 20;

    /// <summary>Inner part of a cone where no particles start, as a fraction (0 to 1) of its radius.</summary>
    public float Hollow { get; set; }

    public Vector3 Box { get; set; } = Vector3.One;

    /// <summary>Whether particles that are emitted together are spaced evenly around the center.</summary>
    public bool Even { get; set; }

    public Spread Life { get; set; } = 1;
    public Spread Size { get; set; } = 0.2f;
    public Spread Speed { get; set; } = 1;
    public Spread Turn { get; set; }
    public Spread Spin { get; set; }
    public Color Color { get; set; } = Color.White;
    public Color? SecondColor { get; set; }

    public Gradient? ColorOverLife { get; set; }
    public Curve? SizeOverLife { get; set; }
    public float Gravity { get; set; }
    public float Drag { get; set; }

    /// <summary>Whether particles move along with the object instead of staying behind.</summary>
    public bool IsLocal { get; set; }

    public ParticlePicture Picture { get; set; }

    /// <summary>Color of the outline around all particles together, or null for none. Its width is in units and doesn't scale with the effect.</summary>
    public Color? Ink { get; set; }
    public float InkWidth { get; set; } = 0.06f;

    /// <summary>Color of a band between the particles and their <see cref="Ink"/>, which is then half as wide.</summary>
    [NotAuthored]
    public Color Band { get; set; }

    /// <summary>Width of the band in units, or 0 for none.</summary>
    [NotAuthored]
    public float BandWidth { get; set; }

    /// <summary>
    /// Color of a brighter core in all particles, which disappears first, or null for none. Its size and its height above the particle's center are shares of
    /// the particle's size.
    /// </summary>
    public Color? Heart { get; set; }
    public float HeartSize { get; set; } = 0.58f;
    public float HeartLift { get; set; }

    /// <summary>Name of a model that is emitted instead of images, with light, outline and shadow.</summary>
    [NotAuthored]
    public string Model
    {
        get => model;
        set
        {
            model = value;
            mesh = null;
        }
    }

    internal Mesh? Mesh => model.Length == 0 ? null : mesh ??= RestingMeshes.Get(model);

    /// <summary>Whether models point in the direction of flight. Otherwise they tumble, with the speed of <see cref="Spin"/>.</summary>
    public bool Aims { get; set; }

    /// <summary>Share of their speed that particles keep when they bounce off the ground. At 0 they stay on the ground; below 0 they fall through it.</summary>
    public float Bounce { get; set; } = -1;
    public bool Additive { get; set; }

    /// <summary>Stretches particles along their direction of flight, by the distance that they fly in this many seconds.</summary>
    public float Stretch { get; set; }

    public int SortingOrder { get; set; }

    /// <summary>Minimum sorting order of particles that are drawn in front of warnings on the ground.</summary>
    public const int OverWarnings = 100;

    /// <summary>Layers that end a particle on contact, which raises <see cref="Collided"/>.</summary>
    public LayerMask CollidesWith { get; set; } = LayerMask.None;

    public Event<Hit> Collided = new();

    [NotAuthored] public int Count { get; private set; }

    /// <summary>Whether the system is still emitting particles or has any left.</summary>
    public bool IsPlaying => emits || Count > 0;

    public void Play(bool withChildren = true)
    {
        emits = true;
        clock = -Delay;
        emitted = 0;
        lastPosition = Transform.Position;
        floor = null;
        ForChildren(withChildren, static s => s.Play(withChildren: false));
    }

    /// <summary>Stops emitting new particles. Existing ones aren't removed.</summary>
    public void StopEmitting(bool withChildren = true)
    {
        emits = false;
        ForChildren(withChildren, static s => s.StopEmitting(withChildren: false));
    }

    public void StopAndClear(bool withChildren = true)
    {
        emits = false;
        Count = 0;
        ForChildren(withChildren, static s => s.StopAndClear(withChildren: false));
    }

    private void ForChildren(bool withChildren, Action<ParticleSystem> action)
    {
        if (!withChildren)
            return;
        foreach (var system in GetAllInChildren<ParticleSystem>())
            if (!ReferenceEquals(system, this))
                action(system);
    }

    protected internal override List<ParticleSystem> ActiveList => Active;

    protected override void Activated()
    {
        if (PlayOnShow)
            Play(withChildren: false);
    }

    protected override void Deactivated()
    {
        emits = false;
        Count = 0;
    }

    internal static void RunAll()
    {
        int alive = 0;
        for (int i = 0; i < Active.Count; i++)
        {
            var system = Active[i];
            system.Advance(Time.Step);
            if (system.Ink is not null)
                alive += system.Count;
        }
        outlinedCount = alive;
    }

    internal static void Reset() => outlinedCount = 0;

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
        float dragFactor = MathF.Max(0, 1 - Drag * step);
        for (int i = 0; i < Count; i++)
        {
            ref var p = ref Particles[i];
            p.Age += step;
            if (p.Age >= p.Life)
                continue;
            if (p.Lies)
            {
                Particles[kept++] = p;
                continue;
            }
            p.Velocity = (p.Velocity - new Vector3(0, Gravity * step, 0)) * dragFactor;
            var next = p.Position + p.Velocity * step;
            if (CollidesWith != LayerMask.None && Physics.RayCast(p.Position, next - p.Position, out var hit, Vector3.Distance(next, p.Position), CollidesWith))
            {
                Collided.Raise(hit);
                continue;
            }
            p.Position = next;
            p.Turn += p.Spin * step;
            if (Aims && p.Velocity != Vector3.Zero)
                p.Axis = p.Velocity;
            if (Bounce >= 0 && !IsLocal && p.Velocity.Y < 0 && GroundAt(next) is var ground && next.Y < ground)
                Land(ref p, ground);
            Particles[kept++] = p;
        }
        Count = kept;
    }

    private void Land(ref Particle p, float ground)
    {
        const float minSpeed = 1.5f;
        p.Position.Y = ground;
        p.Velocity = new Vector3(p.Velocity.X, -p.Velocity.Y, p.Velocity.Z) * Bounce;
        p.Spin *= Bounce;
        p.Lies = p.Velocity.Y < minSpeed;
    }

    /// <summary>Returns the height of the floor below the object. If that is the terrain, returns the terrain's height at the given position.</summary>
    private float GroundAt(Vector3 position)
    {
        var here = Transform.Position;
        if (floor is not { } cachedFloor || Vector3.DistanceSquared(cachedFloor.Under, here) > FloorStep * FloorStep)
        {
            float height = Physics.RayCast(here + new Vector3(0, FloorStep, 0), -Vector3.UnitY, out var hit, FloorDistance, floors, triggers: false)
                ? hit.Point.Y
                : here.Y;
            floor = cachedFloor = (here, height, Terrain.IsThere && MathF.Abs(Terrain.HeightAt(here) - height) < FloorStep / 2);
        }
        return cachedFloor.IsLand ? Terrain.HeightAt(position) : cachedFloor.Height;
    }

    private void EmitByTime(float step)
    {
        float before = clock;
        clock += step;
        if (clock < 0)
            return;
        var position = Transform.Position;
        if (Emission)
        {
            EmitBursts(before);
            float progress = Duration > 0 ? Math.Clamp(clock / Duration, 0, 1) : 0;
            emitted += EmissionScale * (step * Rate.At(progress, random.NextSingle())
                + Vector3.Distance(position, lastPosition) * RateOverDistance.At(progress, random.NextSingle()));
            // Allow for rounding errors: fifty steps of 1/50 must add up to a whole particle.
            int count = (int)(emitted + 0.001f);
            emitted -= count;
            // Distribute the particles along the distance that the object has moved. Otherwise fast objects would leave clumps.
            for (int i = 1; i <= count; i++)
                Emit(1, Vector3.Lerp(lastPosition, position, (float)i / count) - position);
        }
        lastPosition = position;
        if (clock < Duration)
            return;
        if (!Loop)
            emits = false;
        else
        {
            clock -= Duration;
            if (Emission)
                EmitBursts(0);
        }
    }

    private void EmitBursts(float before)
    {
        for (int i = 0; i < Bursts.Count; i++)
        {
            var burst = Bursts[i];
            for (int cycle = 0; cycle < burst.cycles; cycle++)
                if (burst.time + cycle * burst.interval is var at && at >= MathF.Max(0, before) && at < clock && random.NextSingle() <= burst.probability)
                    Emit((int)MathF.Round(burst.count.At(0, random.NextSingle()) * EmissionScale));
        }
    }

    /// <summary>Emits all bursts at once, at the current position. One system can use this for several positions in the same frame.</summary>
    public void EmitBursts()
    {
        if (!Emission)
            return;
        foreach (var burst in Bursts)
            if (random.NextSingle() <= burst.probability)
                Emit((int)MathF.Round(burst.count.At(0, random.NextSingle()) * EmissionScale));
    }

    /// <summary>Emits particles immediately, even if the system isn't playing.</summary>
    public void Emit(int count) => Emit(count, Vector3.Zero);

    private void Emit(int count, Vector3 offset)
    {
        count = Math.Min(Reduce(count), Most - Count);
        if (count <= 0)
            return;
        if (Count + count > Particles.Length)
            Array.Resize(ref Particles, Math.Max(Particles.Length * 2, Count + count));
        float scale = IsLocal ? 1 : Transform.Scale.X, progress = Duration > 0 ? Math.Clamp(clock / Duration, 0, 1) : 0;
        float startShare = random.NextSingle();
        for (int i = 0; i < count; i++)
        {
            var (position, direction) = Begin((Even ? startShare + (float)i / count : random.NextSingle()) * MathF.Tau);
            var inWorld = Transform.Point(position) + offset;
            if (!IsLocal)
                (position, direction) = (inWorld, Transform.Direction(direction));
            Particles[Count++] = new()
            {
                Position = position,
                Velocity = direction * (Draw(Speed) * scale),
                Axis = Aims ? direction : new(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, random.NextSingle() - 0.5f),
                Ground = GroundAt(inWorld),
                Life = MathF.Min(MaxLife, MathF.Max(0.01f, Draw(Life))),
                Size = Draw(Size) * scale,
                Turn = Draw(Turn) * MathF.PI / 180,
                Spin = Draw(Spin) * MathF.PI / 180,
                Color = SecondColor is { } second ? Color.Lerp(Color, second, random.NextSingle()) : Color,
            };
        }

        float Draw(in Spread spread) => spread.IsConstant ? spread.Min : spread.At(progress, random.NextSingle());
    }

    /// <summary>
    /// Reduces the number of new outlined particles when many are visible, because they would hide the fight. Trails, and effects that move with their object,
    /// aren't reduced.
    /// </summary>
    private int Reduce(int count)
    {
        if (Ink is null || IsLocal || outlinedCount <= FewOutlined || RateOverDistance is not { IsConstant: true, Min: 0 })
            return count;
        float newCount = count * float.Lerp(1, ShareWhenFull, MathF.Min(1, (outlinedCount - FewOutlined) / (float)(ManyOutlined - FewOutlined)));
        return (int)(newCount + random.NextSingle());
    }

    private (Vector3 Position, Vector3 Direction) Begin(float angle)
    {
        var (sin, cos) = MathF.SinCos(angle);
        switch (Shape)
        {
            case EmitterShape.Circle:
                return (new Vector3(cos, 0, sin) * Radius, new(cos, 0, sin));
            case EmitterShape.Cone:
                float share = MathF.Sqrt(float.Lerp(Hollow * Hollow, 1, random.NextSingle())),
                    spread = MathF.Tan(Math.Clamp(Angle, 0, 89) * MathF.PI / 180) * share;
                return (new Vector3(cos, sin, 0) * (Radius * share), Vector3.Normalize(new(cos * spread, sin * spread, 1)));
            case EmitterShape.Box:
                return (new Vector3(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * Box, Vector3.UnitY);
            default:
                float height = random.NextSingle() * 2 - 1, ringRadius = MathF.Sqrt(1 - height * height);
                var outward = new Vector3(cos * ringRadius, height, sin * ringRadius);
                return (Shape == EmitterShape.Sphere ? outward * (Radius * random.NextSingle()) : Vector3.Zero, outward);
        }
    }
}
