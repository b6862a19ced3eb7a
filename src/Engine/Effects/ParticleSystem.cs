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
    Drop,
    Rune,

    /// <summary>For healing.</summary>
    Cross,
    Bolt,
    Feather,
    Bubble,

    /// <summary>A star of eight uneven teeth.</summary>
    Burst,

    /// <summary>A stroke, pointed at both ends.</summary>
    Cut,

    /// <summary>Four round lumps, lit from above.</summary>
    Puff,
    Coin,
    Blob,

    /// <summary>A flame of three tongues.</summary>
    Lick,

    /// <summary>A blunt head with a long tail: for what is drawn out along its way.</summary>
    Streak,
    Snow,

    /// <summary>A curl of mist.</summary>
    Wisp,

    /// <summary>Four strokes side by side.</summary>
    Claws,

    /// <summary>A beam that stands upright and ends in a point.</summary>
    Ray,
    Crescent,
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

/// <summary>A number of particles that appear at once, one or several times.</summary>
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
/// Emits many small pictures, or models. It plays by itself when its object is shown. With <see cref="Ink"/> and <see cref="Heart"/> all particles together
/// melt into one drawn shape.
/// </summary>
public sealed class ParticleSystem : Component
{
    /// <summary>Below the first number of drawn pictures in the air all new ones come; between the two ever fewer; above the second none.</summary>
    private const int FewDrawn = 90, ManyDrawn = 360;

    /// <summary>The share that still comes when the air is full.</summary>
    private const float ShareWhenFull = 0.4f;

    /// <summary>A floor is looked for so far below, and anew when the object has moved on.</summary>
    private const float FloorReach = 25, FloorStep = 1;

    private static readonly LayerMask floors = LayerMask.Of(Layer.Ground);

    /// <summary>Drawn pictures that are alive in all systems.</summary>
    private static int drawn;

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

        /// <summary>For models: the direction of flight, or the axis around which it tumbles.</summary>
        public Vector3 Way;
        public float Age, Life, Size, Turn, Spin;

        /// <summary>Height of the ground where it began, in the world.</summary>
        public float Ground;
        public bool Lies;
        public Color Color;
    }

    // What comes out.
    public bool Emission { get; set; } = true;

    /// <summary>Particles a second; a curve runs over the duration.</summary>
    public Spread Rate { get; set; } = 10;

    /// <summary>Particles for each unit that the object moves.</summary>
    public Spread RateOverDistance { get; set; }
    public List<Burst> Bursts { get; set; } = [];

    /// <summary>Particles at the start of each round. Use it for a single short burst.</summary>
    public Spread Pieces
    {
        get => Bursts is [{ time: 0, cycles: 1, probability: 1 } only] ? only.count : 0;
        set
        {
            if (value is not { IsConstant: true, Min: 0 })
                Bursts = [new() { count = value }];
        }
    }

    /// <summary>No more than so many at once.</summary>
    public int Most { get; set; } = 400;

    /// <summary>Seconds of one round.</summary>
    public float Duration { get; set; } = 1;
    public bool Loop { get; set; } = true;
    public float Delay { get; set; }
    public bool PlayOnShow { get; set; } = true;

    /// <summary>What the density setting makes of rate and bursts; 0 hides the effect.</summary>
    [NotAuthored] public float EmissionScale { get; set; } = 1;

    /// <summary>Seconds after which each particle has gone, whatever <see cref="Life"/> says.</summary>
    [NotAuthored] public float MostLife { get; set; } = float.PositiveInfinity;

    public EmitterShape Shape { get; set; }
    public float Radius { get; set; } = 0.2f;
    public float Angle { get; set; } = 20;

    /// <summary>Share of a cone's radius around its middle in which nothing begins.</summary>
    public float Hollow { get; set; }

    public Vector3 Box { get; set; } = Vector3.One;

    /// <summary>What comes at once stands at equal angles around the middle.</summary>
    public bool Even { get; set; }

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

    /// <summary>A line around all particles together, and its width in units, which does not grow with the effect.</summary>
    public Color? Ink { get; set; }
    public float InkWidth { get; set; } = 0.06f;

    /// <summary>A brighter core in all particles: its share of their size, and how far above the middle it lies. It goes out first.</summary>
    public Color? Heart { get; set; }
    public float HeartSize { get; set; } = 0.58f;
    public float HeartLift { get; set; }

    /// <summary>Each particle is this model instead of a picture: lit, with outline and shadow.</summary>
    [NotAuthored]
    public string Model
    {
        get => model;
        set => (model, mesh) = (value, null);
    }

    internal Mesh? Mesh => model.Length == 0 ? null : mesh ??= RestingMeshes.Get(model);

    /// <summary>Models point where they fly; otherwise they tumble with <see cref="Spin"/>.</summary>
    public bool Aims { get; set; }

    /// <summary>What models do on the ground: 0 stick, above 0 hop up with this share of their speed, below 0 fall through.</summary>
    public float Bounce { get; set; } = -1;
    public bool Additive { get; set; }

    /// <summary>Drawn out along the way it flies, by so many seconds.</summary>
    public float Stretch { get; set; }

    public int SortingOrder { get; set; }

    /// <summary>From this order on particles are drawn even over what warns on the ground.</summary>
    public const int OverWarnings = 100;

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
        floor = null;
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
        int alive = 0;
        for (int i = 0; i < Active.Count; i++)
        {
            var system = Active[i];
            system.Advance(system.RealTime ? Time.RealStep : Time.Step);
            if (system.Ink is not null)
                alive += system.Count;
        }
        drawn = alive;
    }

    internal static void Reset()
    {
        Active.Clear();
        drawn = 0;
    }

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
            if (p.Lies)
            {
                Particles[kept++] = p;
                continue;
            }
            p.Velocity = (p.Velocity - new Vector3(0, Gravity * step, 0)) * slow;
            var next = p.Position + p.Velocity * step;
            if (CollidesWith != LayerMask.None && Physics.RayCast(p.Position, next - p.Position, out var hit, Vector3.Distance(next, p.Position), CollidesWith))
            {
                Collided?.Invoke(hit);
                continue;
            }
            p.Position = next;
            p.Turn += p.Spin * step;
            if (Aims && p.Velocity != Vector3.Zero)
                p.Way = p.Velocity;
            if (Bounce >= 0 && !IsLocal && p.Velocity.Y < 0 && GroundAt(next) is var ground && next.Y < ground)
                Land(ref p, ground);
            Particles[kept++] = p;
        }
        Count = kept;
    }

    private void Land(ref Particle p, float ground)
    {
        const float slowest = 1.5f;
        p.Position.Y = ground;
        p.Velocity = new Vector3(p.Velocity.X, -p.Velocity.Y, p.Velocity.Z) * Bounce;
        p.Spin *= Bounce;
        p.Lies = p.Velocity.Y < slowest;
    }

    /// <summary>Height of the floor below this object; where that is the land, of the land at the place.</summary>
    private float GroundAt(Vector3 place)
    {
        var here = Transform.Position;
        if (floor is not { } known || Vector3.DistanceSquared(known.Under, here) > FloorStep * FloorStep)
        {
            float height = Physics.RayCast(here + new Vector3(0, FloorStep, 0), -Vector3.UnitY, out var hit, FloorReach, floors, triggers: false)
                ? hit.Point.Y
                : here.Y;
            floor = known = (here, height, Terrain.IsThere && MathF.Abs(Terrain.HeightAt(here) - height) < FloorStep / 2);
        }
        return known.IsLand ? Terrain.HeightAt(place) : known.Height;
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
            float part = Duration > 0 ? Math.Clamp(clock / Duration, 0, 1) : 0;
            emitted += (step * Rate.At(part, random.NextSingle()) + Vector3.Distance(position, lastPosition) * RateOverDistance.At(part, random.NextSingle()))
                * EmissionScale;
            // Fifty steps of a fiftieth make a whole in spite of rounding.
            int count = (int)(emitted + 0.001f);
            emitted -= count;
            // Along the way that the object has come: fast ones leave no heaps.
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

    /// <summary>Emits what its bursts hold at once, where it stands now: so one system serves several places in one frame.</summary>
    public void EmitBursts()
    {
        if (!Emission)
            return;
        foreach (var burst in Bursts)
            if (random.NextSingle() <= burst.probability)
                Emit((int)MathF.Round(burst.count.At(0, random.NextSingle()) * EmissionScale));
    }

    /// <summary>Makes particles at once, whether it plays or not.</summary>
    public void Emit(int count) => Emit(count, Vector3.Zero);

    private void Emit(int count, Vector3 beside)
    {
        count = Math.Min(Share(count), Most - Count);
        if (count <= 0)
            return;
        if (Count + count > Particles.Length)
            Array.Resize(ref Particles, Math.Max(Particles.Length * 2, Count + count));
        float scale = IsLocal ? 1 : Transform.Scale.X, part = Duration > 0 ? Math.Clamp(clock / Duration, 0, 1) : 0;
        float around = random.NextSingle();
        for (int i = 0; i < count; i++)
        {
            var (place, direction) = Begin((Even ? around + (float)i / count : random.NextSingle()) * MathF.Tau);
            var inWorld = Transform.Point(place) + beside;
            if (!IsLocal)
                (place, direction) = (inWorld, Transform.Direction(direction));
            Particles[Count++] = new()
            {
                Position = place,
                Velocity = direction * (Draw(Speed) * scale),
                Way = Aims ? direction : new(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, random.NextSingle() - 0.5f),
                Ground = GroundAt(inWorld),
                Life = MathF.Min(MostLife, MathF.Max(0.01f, Draw(Life))),
                Size = Draw(Size) * scale,
                Turn = Draw(Turn) * MathF.PI / 180,
                Spin = Draw(Spin) * MathF.PI / 180,
                Color = SecondColor is { } second ? Color.Lerp(Color, second, random.NextSingle()) : Color,
            };
        }

        float Draw(in Spread spread) => spread.IsConstant ? spread.Min : spread.At(part, random.NextSingle());
    }

    /// <summary>The fuller the air, the less comes, or nobody would see a fight for its effects. Tails and what hangs on somebody stay whole.</summary>
    private int Share(int count)
    {
        if (Ink is null || IsLocal || drawn <= FewDrawn || RateOverDistance is not { IsConstant: true, Min: 0 })
            return count;
        float wanted = count * float.Lerp(1, ShareWhenFull, MathF.Min(1, (drawn - FewDrawn) / (float)(ManyDrawn - FewDrawn)));
        return (int)(wanted + random.NextSingle());
    }

    private (Vector3 Place, Vector3 Direction) Begin(float angle)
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
                float height = random.NextSingle() * 2 - 1, flat = MathF.Sqrt(1 - height * height);
                var outwards = new Vector3(cos * flat, height, sin * flat);
                return (Shape == EmitterShape.Sphere ? outwards * (Radius * random.NextSingle()) : Vector3.Zero, outwards);
        }
    }
}
