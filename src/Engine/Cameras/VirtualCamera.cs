using System.Numerics;

namespace Engine;

/// <summary>
/// A place to look from. The one with the highest priority is shown, and the world's camera blends over to it.
/// It keeps its own place and turn until it gets something to follow or to look at.
/// </summary>
public sealed class VirtualCamera : Component
{
    /// <summary>What is left of a distance after the time named by a damping.</summary>
    private const float Rest = 0.01f;

    /// <summary>Farther jumps of the target are cut, not followed.</summary>
    private const float LongestPan = 40;

    private Vector3 focus;
    private Transform? followed;
    private bool isSettled;

    /// <summary>The highest is shown; among equals the one that got it last.</summary>
    public int Priority
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Raised = ++CameraRig.Raises;
        }
    }

    internal int Raised { get; private set; }

    /// <summary>What the camera moves with; none leaves it where it is.</summary>
    public Transform? Follow { get; set; }

    /// <summary>What the camera turns to; none leaves its own turn.</summary>
    public Transform? LookAt { get; set; }

    /// <summary>From what is followed to the camera, in the world's axes.</summary>
    public Vector3 Offset { get; set; } = new(8, 13, -8);

    /// <summary>The picture's middle, seen from what is followed.</summary>
    [NotAuthored] public Vector3 Lead { get; set; }

    /// <summary>Added to the point that is looked at.</summary>
    public Vector3 LookOffset { get; set; }

    /// <summary>Seconds in which the camera catches up, for right, up and ahead as it sees them.</summary>
    public Vector3 Damping { get; set; } = new(0.4f);

    /// <summary>Seconds in which the camera turns to its target, sideways and up.</summary>
    public Vector2 AimDamping { get; set; } = new(0.4f);

    /// <summary>Off: no damping at all.</summary>
    public bool Smooth { get; set; } = true;

    /// <summary>Height of what is seen, in degrees.</summary>
    public float FieldOfView { get; set; } = 44;

    public bool IsOrthographic { get; set; }

    public float OrthographicSize { get; set; } = 5;

    /// <summary>Strength of the shaking, about degrees.</summary>
    public float NoiseAmplitude { get; set; }

    /// <summary>Speed of the shaking; 1 is about ten swings a second.</summary>
    public float NoiseFrequency { get; set; } = 0.5f;

    internal Vector3 Position { get; private set; }

    internal Quaternion Rotation { get; private set; } = Quaternion.Identity;

    /// <summary>How far away its target is.</summary>
    internal float? Distance =>
        LookAt.Alive() ? Vector3.Distance(Position, LookAt.Position) : Follow.Alive() ? Vector3.Distance(Position, Follow.Position) : null;

    protected override void Activated()
    {
        isSettled = false;
        CameraRig.Cameras.Add(this);
    }

    protected override void Deactivated() => CameraRig.Cameras.Remove(this);

    internal void Advance(float step)
    {
        var turn = Transform.Rotation;
        if (Follow.Alive())
        {
            var wanted = Follow.Position + Lead;
            bool cut = !isSettled || !Smooth || !ReferenceEquals(followed, Follow) && followed is null || Vector3.Distance(wanted, focus) > LongestPan;
            followed = Follow;
            if (cut)
                focus = wanted;
            else
            {
                // Each axis of the picture has a damping of its own.
                var missing = Vector3.Transform(wanted - focus, Quaternion.Conjugate(turn));
                focus += Vector3.Transform(new Vector3(Share(missing.X, Damping.X), Share(missing.Y, Damping.Y), Share(missing.Z, Damping.Z)), turn);
            }
            Transform.Position = focus + Offset;
        }
        else
            followed = null;
        if (LookAt.Alive())
        {
            var wanted = Rotations.Look(LookAt.Position + LookOffset - Transform.Position);
            if (!isSettled || !Smooth)
                turn = wanted;
            else
            {
                Vector3 from = Rotations.ToEuler(turn), to = Rotations.ToEuler(wanted);
                turn = Rotations.FromEuler(
                    from.X + Share(Maths.AngleBetween(from.X, to.X), AimDamping.Y), from.Y + Share(Maths.AngleBetween(from.Y, to.Y), AimDamping.X), 0);
            }
            Transform.Rotation = turn;
        }
        isSettled = true;
        (Position, Rotation) = (Transform.Position, Transform.Rotation);

        float Share(float missing, float damping) => damping <= 0 ? missing : missing * (1 - MathF.Pow(Rest, step / damping));
    }
}

/// <summary>Chooses the virtual camera that is shown, and moves the world's camera to it.</summary>
public static class CameraRig
{
    internal static readonly List<VirtualCamera> Cameras = [];
    internal static int Raises;
    private static VirtualCamera? shown;
    private static View from, now;
    private static float blended;

    /// <summary>Farther places are cut to: nobody wants to fly through trees and tents.</summary>
    private const float LongestBlend = 100;

    /// <summary>Units between the eye and the land below it.</summary>
    private const float OverLand = 3;

    private const float Chest = 1.3f;

    /// <summary>It never rises farther for a ledge: nobody likes to see the hero from above.</summary>
    private const float Steepest = 26;

    /// <summary>Real seconds until the eye has risen over a slope.</summary>
    private const float RisingTime = 0.6f;

    /// <summary>How far the eye is above its own place.</summary>
    private static float risen;

    private record struct View(Vector3 Position, Quaternion Rotation, float FieldOfView, float OrthographicSize);

    /// <summary>Real seconds from one virtual camera to the next.</summary>
    public static float BlendTime { get; set; } = 0.8f;

    /// <summary>The virtual camera that is shown, or blended to.</summary>
    public static VirtualCamera? Shown => shown.OrNull();

    /// <summary>Who must always be seen, where that is not what the shown camera follows.</summary>
    public static Transform? Hero { get; set; }

    /// <summary>How high his body is above his feet: in the saddle, or in a leap.</summary>
    public static float HeroLift { get; set; }

    /// <summary>From 0 to 1: his upper body is seen before those who crowd around him.</summary>
    public static float HeroAhead { get; set; }

    /// <summary>From 0 to 1: a bright line around him tells where he is among others.</summary>
    public static float HeroMarked { get; set; }

    internal static void Run()
    {
        if (GameCamera.World.OrNull() is not { } camera)
            return;
        VirtualCamera? best = null;
        foreach (var candidate in Cameras)
            if (best is null || candidate.Priority > best.Priority || candidate.Priority == best.Priority && candidate.Raised > best.Raised)
                best = candidate;
        if (best is null)
            return;
        for (int i = 0; i < Cameras.Count; i++)
            Cameras[i].Advance(Time.Step);
        if (!ReferenceEquals(best, shown))
        {
            // Between perspective and none there is no way to blend.
            bool cut = shown is null || BlendTime <= 0 || best.IsOrthographic != camera.IsOrthographic
                || Vector3.Distance(now.Position, best.Position) > LongestBlend;
            (shown, from, blended) = (best, now, cut ? 1 : 0);
        }
        else if (blended < 1)
            blended = MathF.Min(1, blended + Time.RealStep / MathF.Max(BlendTime, 0.001f));
        var wanted = new View(best.Position, best.Rotation, best.FieldOfView, best.OrthographicSize);
        float part = blended * blended * (3 - 2 * blended);
        now = blended >= 1 ? wanted : new(
            Vector3.Lerp(from.Position, wanted.Position, part), Quaternion.Slerp(from.Rotation, wanted.Rotation, part),
            from.FieldOfView + (wanted.FieldOfView - from.FieldOfView) * part,
            from.OrthographicSize + (wanted.OrthographicSize - from.OrthographicSize) * part);
        var (eye, turn) = AboveSlopes(best);
        camera.Transform.SetPose(eye, best.NoiseAmplitude == 0 ? turn : turn * Shake(best));
        (camera.FieldOfView, camera.IsOrthographic, camera.OrthographicSize) = (now.FieldOfView, best.IsOrthographic, now.OrthographicSize);
        if (best.Distance is { } distance)
            camera.Focus = distance;
    }

    /// <summary>Land that rises towards the eye would hide who stands at its foot: the eye rises with it and looks down more steeply.</summary>
    private static (Vector3 Eye, Quaternion Turn) AboveSlopes(VirtualCamera camera)
    {
        float wanted = 0;
        var target = camera.Follow.Alive() && !camera.IsOrthographic ? camera.Follow.Position : now.Position;
        // Whoever is below the land himself, in a cave or a pit, has a camera for that.
        if (target != now.Position && Terrain.At(target) is { IsTiled: false } && Terrain.HeightAt(target) < target.Y + 1)
        {
            for (float share = 1; share > 0.3f; share -= 0.25f)
            {
                var between = Vector3.Lerp(target, now.Position, share);
                wanted = MathF.Max(wanted, (Terrain.HeightAt(between) - between.Y) / share + OverLand);
            }
            // Behind a ledge it is enough to see his chest over the edge.
            for (float share = 0.05f; share < 0.5f; share += 0.05f)
            {
                var between = Vector3.Lerp(target + new Vector3(0, Chest, 0), now.Position, share);
                wanted = MathF.Max(wanted, MathF.Min(Steepest, (Terrain.HeightAt(between) + 0.3f - between.Y) / share));
            }
        }
        risen += (wanted - risen) * (1 - MathF.Pow(0.01f, Time.RealStep / RisingTime));
        if (risen < 0.02f)
            return (now.Position, now.Rotation);
        var ahead = target - now.Position;
        float steeper = MathF.Atan2(risen - ahead.Y, ahead.Flat().Length()) - MathF.Atan2(-ahead.Y, ahead.Flat().Length());
        var angles = Rotations.ToEuler(now.Rotation);
        return (now.Position + Vector3.UnitY * risen, Rotations.FromEuler(angles.X + steeper * 180 / MathF.PI, angles.Y, angles.Z));
    }

    private static Quaternion Shake(VirtualCamera camera)
    {
        // The presets have slow frequencies and large amplitudes: a firm swing with some tremble in it. It stands still with the game.
        float time = (float)(Time.Now % 1000) * (8 + camera.NoiseFrequency * 60), strength = camera.NoiseAmplitude * 0.3f;
        return Rotations.FromEuler(
            strength * (MathF.Sin(time * 1.13f) + 0.5f * MathF.Sin(time * 2.71f + 1)),
            strength * (MathF.Sin(time * 0.91f + 2) + 0.5f * MathF.Sin(time * 2.33f)),
            strength * 0.5f * MathF.Sin(time * 1.47f + 4));
    }

    internal static void Reset()
    {
        Cameras.Clear();
        (shown, Hero, blended, risen, BlendTime) = (null, null, 1, 0, 0.8f);
    }
}
