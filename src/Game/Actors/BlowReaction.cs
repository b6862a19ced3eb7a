using System.Numerics;

namespace Game;

/// <summary>
/// How a body answers to blows: it flares up in its own colours, is bent away from the blow and swings back; the last blow throws it.
/// Only the visible body moves, the fight goes on where the actor stands.
/// </summary>
public sealed class BlowReaction : Component
{
    // A blow: bent at once, held for a moment, then back. The moment is what gives it weight.
    private const float Bending = 0.025f, Held = 0.05f, Returning = 0.26f;
    private const float Shift = 0.34f, Lean = 17, Flatter = 0.2f, Wider = 0.13f;

    // A flash: full, then fading.
    private const float Bright = 0.035f, Fading = 0.115f;

    // A death: squashed, thrown, landed, and once more a little.
    private const float Stopped = 0.06f, Flight = 0.34f, Hop = 0.18f;
    private const float ThrowLength = 2.8f, ThrowHeight = 1.15f, HopShare = 0.18f;

    /// <summary>How much higher or lower than its feet a thrown body may land.</summary>
    private const float HighestStep = 2;

    private static readonly LayerMask ground = LayerMask.Of(Layer.Ground, Layer.Climbable),
        walls = LayerMask.Of(Layer.Ground, Layer.Climbable, Layer.Obstacle);

    private Transform? body;
    private Renderer? skin;
    private Color restingTint;
    private Vector3 restingPlace, restingScale;
    private Quaternion restingTurn;

    /// <summary>As the body was left here last.</summary>
    private Vector3 posedPlace, posedScale;
    private Quaternion posedTurn;
    private bool isMoved;

    /// <summary>In the space of the body's parent.</summary>
    private Vector3 away;

    private float bend, bent = float.PositiveInfinity;
    private Color flash;
    private float flashed = float.PositiveInfinity;
    private Throw? thrown;

    private sealed class Throw
    {
        public required float Length, Height, Fall;
        public required bool IsRooted;
        public required Action? Landed;
        public float Age;
        public bool HasLanded;
    }

    /// <param name="body">None when the actor has no visible body of its own: it flares up, but does not move.</param>
    /// <param name="skin">The renderer that flares up.</param>
    public void SetUp(Transform? body, Renderer? skin) => (this.body, this.skin, Enabled) = (body, skin, false);

    /// <param name="strength">1 for an ordinary blow.</param>
    public void Bend(Vector3 from, float strength)
    {
        if (thrown is not null || !body.Alive())
            return;
        Begin(from);
        // A blow in the middle of another one starts half way up.
        (bend, bent) = IsBent ? (MathF.Max(strength, bend * 0.8f), Bending / 2) : (strength, 0);
    }

    /// <param name="light">Multiplies the body's colours; above 1 it shines.</param>
    public void Flash(Color light)
    {
        if (thrown is not null || !skin.Alive())
            return;
        if (!IsLit)
            restingTint = skin.Tint;
        (flash, flashed, Enabled) = (light * restingTint, 0, true);
        skin.Tint = flash;
    }

    /// <summary>The last blow.</summary>
    /// <param name="size">Heavy bodies fly less far.</param>
    /// <param name="isRooted">It cannot fly: it rears up and falls flat.</param>
    public void ThrowAway(Vector3 from, float size, bool isRooted, Action? landed)
    {
        if (!body.Alive())
            return;
        Begin(from);
        var way = Transform.Position - from is var apart && apart.Flat() != Vector3.Zero ? apart.Flat().Unit() : -Transform.Forward;
        var start = Transform.Position + Vector3.UnitY;
        float length = ThrowLength / size;
        if (Physics.RayCast(start, way, out var wall, length + 1, walls, triggers: false))
            length = MathF.Max(0, wall.Distance - 1);
        float fall = 0;
        // Beyond an edge it would hang in the air: it comes to rest before it.
        const int parts = 6;
        for (int part = parts; part >= 0; part--)
            if (length * part / parts is var reach
                && Physics.RayCast(start + way * reach + Vector3.UnitY, -Vector3.UnitY, out var floor, 2 + HighestStep, ground, triggers: false))
            {
                (length, fall) = (reach, floor.Point.Y - Transform.Position.Y);
                break;
            }
        thrown = new() { Length = length, Height = ThrowHeight / size, Fall = fall, IsRooted = isRooted, Landed = landed };
        flashed = bent = float.PositiveInfinity;
    }

    protected override void Deactivated()
    {
        if (thrown is null)
            Rest();
    }

    protected override void Frame()
    {
        if (thrown is { } flight)
        {
            flight.Age += Time.Step;
            Fly(flight);
            return;
        }
        // Also when it is over: what was left of it would stay, and add up from blow to blow.
        bool wasLit = IsLit;
        bent += Time.Step;
        flashed += Time.Step;
        if (wasLit && skin.Alive())
        {
            float left = Maths.Clamp01(1 - (flashed - Bright) / Fading);
            skin.Tint = Color.Lerp(restingTint, flash, left * left);
        }
        if (IsBent && bend * Swing is var now)
            Pose(away * (Shift * now), Lean * now, 1 - Flatter * now, 1 + Wider * now);
        if (!IsLit && !IsBent)
            Enabled = false;
    }

    private bool IsLit => flashed < Bright + Fading;

    private bool IsBent => bent < Bending + Held + Returning;

    private float Swing
    {
        get
        {
            if (bent < Bending)
                return bent / Bending;
            float back = (bent - Bending - Held) / Returning;
            return back <= 0 ? 1 : MathF.Cos(7.5f * back) * (1 - back) * (1 - back);
        }
    }

    private void Fly(Throw flight)
    {
        float age = flight.Age - Stopped;
        if (flight.IsRooted)
        {
            const float rearing = 0.14f, falling = 0.2f;
            float tall = age < rearing ? 1 + 0.4f * MathF.Max(0, age / rearing) : 1.4f - 1.15f * MathF.Min(1, (age - rearing) / falling);
            Pose(Vector3.Zero, 0, tall, 1 + 0.5f * (1 - MathF.Min(1, tall)));
            if (age >= rearing + falling)
                Land(flight);
            return;
        }
        if (age < 0)
        {
            Pose(away * 0.2f, Lean, 0.72f, 1.18f);
            return;
        }
        float part = MathF.Min(1, age / Flight), hop = Maths.Clamp01((age - Flight) / Hop);
        float way = (1 - HopShare) * part * (2 - part) + HopShare * hop;
        float height = flight.Height * (4 * part * (1 - part) + 4 * HopShare * hop * (1 - hop)) + flight.Fall * way;
        float flat = part < 1 ? 0 : 0.3f * (1 - hop);
        Pose(away * flight.Length * way + Vector3.UnitY * height, Lean * (1 - hop) * (1 + part), 1 - flat, 1 + flat / 2);
        if (part >= 1)
            Land(flight);
        if (hop >= 1)
            Enabled = false;
    }

    private static void Land(Throw flight)
    {
        if (flight.HasLanded)
            return;
        flight.HasLanded = true;
        flight.Landed?.Invoke();
    }

    private void Begin(Vector3 from)
    {
        if (!isMoved)
        {
            (restingPlace, restingTurn, restingScale) = (posedPlace, posedTurn, posedScale) = (body!.LocalPosition, body.LocalRotation, body.LocalScale);
            isMoved = true;
        }
        var way = (Transform.Position - from).Flat().Unit();
        away = Vector3.Transform(way, Quaternion.Inverse(body!.Parent?.Rotation ?? Quaternion.Identity));
        Enabled = true;
    }

    /// <param name="lean">Degrees away from the blow.</param>
    private void Pose(Vector3 beside, float lean, float height, float width)
    {
        if (!body.Alive())
            return;
        FollowOthers(body);
        var axis = Vector3.Cross(Vector3.UnitY, away);
        body.LocalPosition = restingPlace + beside;
        body.LocalScale = restingScale * new Vector3(width, height, width);
        body.LocalRotation = axis == Vector3.Zero ? restingTurn : Quaternion.CreateFromAxisAngle(axis.Unit(), lean * MathF.PI / 180) * restingTurn;
        (posedPlace, posedTurn, posedScale) = (body.LocalPosition, body.LocalRotation, body.LocalScale);
    }

    /// <summary>Bosses dive and roll while they are struck: where that has brought the body, it rests.</summary>
    private void FollowOthers(Transform body)
    {
        restingPlace = Moved(body.LocalPosition, posedPlace, restingPlace);
        restingScale = Moved(body.LocalScale, posedScale, restingScale);
        if (body.LocalRotation != posedTurn)
            restingTurn = body.LocalRotation;

        static Vector3 Moved(Vector3 now, Vector3 posed, Vector3 resting) =>
            new(now.X == posed.X ? resting.X : now.X, now.Y == posed.Y ? resting.Y : now.Y, now.Z == posed.Z ? resting.Z : now.Z);
    }

    private void Rest()
    {
        if (flashed < float.PositiveInfinity && skin.Alive())
            skin.Tint = restingTint;
        flashed = bent = float.PositiveInfinity;
        if (!isMoved || !body.Alive())
            return;
        FollowOthers(body);
        (body.LocalPosition, body.LocalRotation, body.LocalScale) = (restingPlace, restingTurn, restingScale);
        isMoved = false;
    }
}
