using System.Numerics;

namespace Game;

/// <summary>
/// Animates an actor's visible body when the actor is hit: the body flashes, bends away from the hit and swings back. A deadly hit throws it through the air.
/// Only the body moves, not the actor, so this doesn't affect the fight.
/// </summary>
public sealed class HitReaction : Component
{
    // How long the body takes to bend, stays bent, and takes to swing back, in seconds. Staying bent for a moment makes the hit feel heavy.
    private const float BendSeconds = 0.025f, HeldSeconds = 0.05f, ReturnSeconds = 0.26f;
    // `Shift`: distance in units. `Lean`: angle in degrees. `Flatter`, `Wider`: fractions of its size that the body loses in height and gains in width.
    private const float Shift = 0.34f, Lean = 17, Flatter = 0.2f, Wider = 0.13f;

    // How long a flash stays at full brightness, and how long it then takes to fade, in seconds.
    private const float BrightSeconds = 0.035f, FadeSeconds = 0.115f;

    // How long the body of a killed actor is squashed, flies, and hops after landing, in seconds.
    private const float SquashSeconds = 0.06f, FlightSeconds = 0.34f, HopSeconds = 0.18f;
    // `ThrowLength`, `ThrowHeight`: distance and height in units that the body flies. `HopShare`: fraction of both that belongs to the hop.
    private const float ThrowLength = 2.8f, ThrowHeight = 1.15f, HopShare = 0.18f;

    /// <summary>Maximum height difference in units between the ground below an actor and the point where its thrown body lands.</summary>
    private const float HeightTolerance = 2;

    /// <summary>Maximum height in units from which a killed actor falls to the ground.</summary>
    private const float MaxHeight = 20;

    private static readonly LayerMask ground = LayerMask.Of(Layer.Ground, Layer.Climbable),
        walls = LayerMask.Of(Layer.Ground, Layer.Climbable, Layer.Obstacle);

    private Transform? body;
    private Renderer? skin;
    private Color restingTint;
    private Vector3 restPosition, restScale;
    private Quaternion restRotation;

    /// <summary>Pose that this component last gave to the body.</summary>
    private Vector3 posedPosition, posedScale;
    private Quaternion posedRotation;
    private bool isMoved;

    /// <summary>Direction away from the hit, in the space of the body's parent.</summary>
    private Vector3 away;

    private float bendStrength, bendAge = float.PositiveInfinity;
    private Color flashColor;
    private float flashAge = float.PositiveInfinity;
    private Throw? activeThrow;

    private sealed class Throw
    {
        public required float Length, Height, Fall;
        public required bool IsRooted;
        public required Action? Landed;
        public float Age;
        public bool HasLanded;
    }

    /// <param name="body">The visible body. Null if it isn't separate from the actor, which then only flashes.</param>
    /// <param name="skin">The renderer that flashes.</param>
    public void SetUp(Transform? body, Renderer? skin)
    {
        this.body = body;
        this.skin = skin;
        Enabled = false;
    }

    /// <param name="strength">Strength of the bend. 1 is normal.</param>
    /// <param name="addsUp">Whether the body bends farther if it is still bent.</param>
    public void Bend(Vector3 from, float strength, bool addsUp = false)
    {
        if (activeThrow is not null || !body.Alive())
            return;
        Begin(from);
        if (addsUp && IsBent)
            strength += bendStrength / 2;
        // If the body is still bent, start halfway.
        (bendStrength, bendAge) = IsBent ? (MathF.Max(strength, bendStrength * 0.8f), BendSeconds / 2) : (strength, 0);
    }

    /// <param name="light">Factor for the body's own colors. Values above 1 make it brighter.</param>
    public void Flash(Color light)
    {
        if (activeThrow is not null || !skin.Alive())
            return;
        if (!IsLit)
            restingTint = skin.Tint;
        flashColor = light * restingTint;
        flashAge = 0;
        Enabled = true;
        skin.Tint = flashColor;
    }

    /// <summary>Throws the body of an actor that has just been killed.</summary>
    /// <param name="size">Size of the actor. Larger bodies don't fly as far.</param>
    /// <param name="isRooted">Whether the actor is rooted to the ground. Its body then stretches and collapses instead of flying.</param>
    public void ThrowAway(Vector3 from, float size, bool isRooted, Action? landed)
    {
        if (!body.Alive())
            return;
        Begin(from);
        var direction = Transform.Position - from is var delta && delta.Flat() != Vector3.Zero ? delta.Flat().Unit() : -Transform.Forward;
        var start = Transform.Position + Vector3.UnitY;
        float length = ThrowLength / size;
        if (Physics.RayCast(start, direction, out var wall, length + 1, walls, triggers: false))
            length = MathF.Max(0, wall.Distance - 1);
        // The actor may already be in the air, because something has thrown it.
        float fall = 0, reach = 2 + HeightTolerance;
        if (Physics.RayCast(start, -Vector3.UnitY, out var below, MaxHeight, ground, triggers: false))
            reach += below.Distance - 1;
        // Let the body land before the edge of a cliff. Otherwise it would end up in the air.
        const int steps = 6;
        for (int step = steps; step >= 0; step--)
            if (length * step / steps is var distance
                && Physics.RayCast(start + direction * distance + Vector3.UnitY, -Vector3.UnitY, out var floor, reach, ground, triggers: false))
            {
                (length, fall) = (distance, floor.Point.Y - Transform.Position.Y);
                break;
            }
        activeThrow = new() { Length = length, Height = ThrowHeight / size, Fall = fall, IsRooted = isRooted, Landed = landed };
        flashAge = bendAge = float.PositiveInfinity;
    }

    protected override void Deactivated()
    {
        if (activeThrow is null)
            Restore();
    }

    protected override void Frame()
    {
        if (activeThrow is { } flight)
        {
            flight.Age += Time.Step;
            Fly(flight);
            return;
        }
        // Update the color once more after the flash has ended. Otherwise a trace of it would remain, and add up over several hits.
        bool wasLit = IsLit;
        bendAge += Time.Step;
        flashAge += Time.Step;
        if (wasLit && skin.Alive())
        {
            float remaining = Maths.Clamp01(1 - (flashAge - BrightSeconds) / FadeSeconds);
            skin.Tint = Color.Lerp(restingTint, flashColor, remaining * remaining);
        }
        if (IsBent && bendStrength * Swing is var now)
            Pose(away * (Shift * now), Lean * now, 1 - Flatter * now, 1 + Wider * now);
        if (!IsLit && !IsBent)
            Enabled = false;
    }

    private bool IsLit => flashAge < BrightSeconds + FadeSeconds;

    private bool IsBent => bendAge < BendSeconds + HeldSeconds + ReturnSeconds;

    private float Swing
    {
        get
        {
            if (bendAge < BendSeconds)
                return bendAge / BendSeconds;
            float returnProgress = (bendAge - BendSeconds - HeldSeconds) / ReturnSeconds;
            return returnProgress <= 0 ? 1 : MathF.Cos(7.5f * returnProgress) * (1 - returnProgress) * (1 - returnProgress);
        }
    }

    private void Fly(Throw flight)
    {
        float age = flight.Age - SquashSeconds;
        if (flight.IsRooted)
        {
            const float rearSeconds = 0.14f, fallSeconds = 0.2f;
            float stretch = age < rearSeconds ? 1 + 0.4f * MathF.Max(0, age / rearSeconds) : 1.4f - 1.15f * MathF.Min(1, (age - rearSeconds) / fallSeconds);
            Pose(Vector3.Zero, 0, stretch, 1 + 0.5f * (1 - MathF.Min(1, stretch)));
            if (age >= rearSeconds + fallSeconds)
                Land(flight);
            return;
        }
        if (age < 0)
        {
            Pose(away * 0.2f, Lean, 0.72f, 1.18f);
            return;
        }
        float flightProgress = MathF.Min(1, age / FlightSeconds), hop = Maths.Clamp01((age - FlightSeconds) / HopSeconds);
        float progress = (1 - HopShare) * flightProgress * (2 - flightProgress) + HopShare * hop;
        float height = flight.Height * (4 * flightProgress * (1 - flightProgress) + 4 * HopShare * hop * (1 - hop)) + flight.Fall * progress;
        float flattening = flightProgress < 1 ? 0 : 0.3f * (1 - hop);
        Pose(away * flight.Length * progress + Vector3.UnitY * height, Lean * (1 - hop) * (1 + flightProgress), 1 - flattening, 1 + flattening / 2);
        if (flightProgress >= 1)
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
            (restPosition, restRotation, restScale) = (posedPosition, posedRotation, posedScale) = (body!.LocalPosition, body.LocalRotation, body.LocalScale);
            isMoved = true;
        }
        var direction = (Transform.Position - from).Flat().Unit();
        away = Vector3.Transform(direction, Quaternion.Inverse(body!.Parent?.Rotation ?? Quaternion.Identity));
        Enabled = true;
    }

    /// <param name="leanAngle">Angle in degrees by which the body leans away from the hit.</param>
    private void Pose(Vector3 offset, float leanAngle, float height, float width)
    {
        if (!body.Alive())
            return;
        AdoptOtherChanges(body);
        var axis = Vector3.Cross(Vector3.UnitY, away);
        body.LocalPosition = restPosition + offset;
        body.LocalScale = restScale * new Vector3(width, height, width);
        body.LocalRotation = axis == Vector3.Zero ? restRotation : Quaternion.CreateFromAxisAngle(axis.Unit(), leanAngle * MathF.PI / 180) * restRotation;
        posedPosition = body.LocalPosition;
        posedRotation = body.LocalRotation;
        posedScale = body.LocalScale;
    }

    /// <summary>Keeps changes that other code has made to the body since the last pose. Bosses, for example, dive and roll while they are being hit.</summary>
    private void AdoptOtherChanges(Transform body)
    {
        restPosition = Moved(body.LocalPosition, posedPosition, restPosition);
        restScale = Moved(body.LocalScale, posedScale, restScale);
        if (body.LocalRotation != posedRotation)
            restRotation = body.LocalRotation;

        static Vector3 Moved(Vector3 now, Vector3 posed, Vector3 resting) =>
            new(now.X == posed.X ? resting.X : now.X, now.Y == posed.Y ? resting.Y : now.Y, now.Z == posed.Z ? resting.Z : now.Z);
    }

    private void Restore()
    {
        if (flashAge < float.PositiveInfinity && skin.Alive())
            skin.Tint = restingTint;
        flashAge = bendAge = float.PositiveInfinity;
        if (!isMoved || !body.Alive())
            return;
        AdoptOtherChanges(body);
        body.LocalPosition = restPosition;
        body.LocalRotation = restRotation;
        body.LocalScale = restScale;
        isMoved = false;
    }
}
