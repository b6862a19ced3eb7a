using System.Numerics;

namespace Engine;

/// <summary>
/// A viewpoint for the world's camera, which blends to the viewpoint with the highest priority. Without a target to follow or look at, a viewpoint keeps its
/// own position and rotation.
/// </summary>
public sealed class VirtualCamera : Component
{
    /// <summary>Share of a distance that remains after the damping time.</summary>
    private const float RemainingShare = 0.01f;

    /// <summary>Distance in units above which the camera jumps to its target instead of following it.</summary>
    private const float MaxPan = 40;

    private Vector3 focus;
    private Transform? lastFollow;
    private bool isSettled;

    /// <summary>The virtual camera with the highest priority is shown. Among equals, it is the one whose priority was changed last.</summary>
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

    /// <summary>The target that the camera moves with, or null to stay in place.</summary>
    public Transform? Follow { get; set; }

    /// <summary>The target that the camera turns toward, or null to keep its own rotation.</summary>
    public Transform? LookAt { get; set; }

    /// <summary>Offset from the followed target to the camera, in world axes.</summary>
    public Vector3 Offset { get; set; } = new(8, 13, -8);

    /// <summary>Offset from the followed target to the point at the center of the view, in world axes.</summary>
    [NotAuthored] public Vector3 Lead { get; set; }

    /// <summary>How long the camera takes to catch up with its target along its own right, up and forward axes, in seconds.</summary>
    public Vector3 Damping { get; set; } = new(0.4f);

    /// <summary>How long the camera takes to turn to its target horizontally and vertically, in seconds.</summary>
    public Vector2 AimDamping { get; set; } = new(0.4f);

    /// <summary>Whether damping is used. Otherwise the camera follows and turns immediately.</summary>
    public bool Smooth { get; set; } = true;

    /// <summary>Vertical field of view in degrees.</summary>
    public float FieldOfView { get; set; } = 44;

    public bool IsOrthographic { get; set; }

    public float OrthographicSize { get; set; } = 5;

    /// <summary>Strength of the camera shake. 1 is about half a degree, and 0 turns it off.</summary>
    public float NoiseAmplitude { get; set; }

    /// <summary>Speed of the camera shake. 1 is about ten swings per second.</summary>
    public float NoiseFrequency { get; set; } = 0.5f;

    internal Vector3 Position { get; private set; }

    internal Quaternion Rotation { get; private set; } = Quaternion.Identity;

    /// <summary>Distance to the target, or null if there is none.</summary>
    internal float? Distance =>
        LookAt.Alive() ? Vector3.Distance(Position, LookAt.Position) : Follow.Alive() ? Vector3.Distance(Position, Follow.Position) : null;

    protected internal override List<VirtualCamera> ActiveList => CameraRig.Cameras;

    protected override void Activated() => isSettled = false;

    internal void Advance(float step)
    {
        var rotation = Transform.Rotation;
        if (Follow.Alive())
        {
            var targetPosition = Follow.Position + Lead;
            bool cut = !isSettled || !Smooth || !ReferenceEquals(lastFollow, Follow) && lastFollow is null || Vector3.Distance(targetPosition, focus) > MaxPan;
            lastFollow = Follow;
            if (cut)
                focus = targetPosition;
            else
            {
                // Use the camera's own axes, because each has its own damping.
                var missing = Vector3.Transform(targetPosition - focus, Quaternion.Conjugate(rotation));
                focus += Vector3.Transform(new Vector3(Share(missing.X, Damping.X), Share(missing.Y, Damping.Y), Share(missing.Z, Damping.Z)), rotation);
            }
            Transform.Position = focus + Offset;
        }
        else
            lastFollow = null;
        if (LookAt.Alive())
        {
            var targetRotation = Rotations.Look(LookAt.Position - Transform.Position);
            if (!isSettled || !Smooth)
                rotation = targetRotation;
            else
            {
                Vector3 from = Rotations.ToEuler(rotation), to = Rotations.ToEuler(targetRotation);
                rotation = Rotations.FromEuler(
                    from.X + Share(Maths.AngleBetween(from.X, to.X), AimDamping.Y), from.Y + Share(Maths.AngleBetween(from.Y, to.Y), AimDamping.X), 0);
            }
            Transform.Rotation = rotation;
        }
        isSettled = true;
        (Position, Rotation) = (Transform.Position, Transform.Rotation);

        float Share(float missing, float damping) => damping <= 0 ? missing : missing * (1 - MathF.Pow(RemainingShare, step / damping));
    }
}

/// <summary>Selects the virtual camera to show, and moves the world's camera to it.</summary>
public static class CameraRig
{
    internal static readonly List<VirtualCamera> Cameras = [];
    internal static int Raises;
    private static VirtualCamera? active;
    private static View from, now;
    private static float blended;

    /// <summary>Distance in units above which the camera cuts to the next virtual camera. Otherwise it would fly through trees and tents.</summary>
    private const float MaxBlendDistance = 100;

    /// <summary>Minimum distance in units between the camera and the terrain below it.</summary>
    private const float MinHeight = 3;

    private const float ChestHeight = 1.3f;

    /// <summary>Maximum number of units that the camera rises to look over a ledge. Higher up, it would look down on the hero too steeply.</summary>
    private const float MaxLedgeRise = 26;

    /// <summary>How long the camera takes to rise above a slope, in real seconds.</summary>
    private const float RiseSeconds = 0.6f;

    /// <summary>How many units the camera is currently raised.</summary>
    private static float rise;

    private record struct View(Vector3 Position, Quaternion Rotation, float FieldOfView, float OrthographicSize);

    /// <summary>Duration of the blend from one virtual camera to the next, in real seconds.</summary>
    public static float BlendTime { get; set; } = 0.8f;

    /// <summary>The virtual camera that is shown or blended to, or null if there is none.</summary>
    public static VirtualCamera? Shown => active.OrNull();

    /// <summary>The hero, while the shown camera follows something else but must keep him visible. Otherwise null.</summary>
    public static Transform? Hero { get; set; }

    /// <summary>How many units the hero's body is raised, for example while he is riding or leaping.</summary>
    public static float HeroLift { get; set; }

    /// <summary>
    /// The hero to whom <see cref="HeroAhead"/> and <see cref="HeroMarked"/> apply, even if the camera shows something else. Null if there is none.
    /// </summary>
    public static Transform? Fighter { get; set; }

    /// <summary>How strongly (0 to 1) the hero's upper body is drawn in front of actors that crowd around him.</summary>
    public static float HeroAhead { get; set; }

    /// <summary>Strength (0 to 1) of the bright rim that shows where the hero is in a crowd and in boss fights.</summary>
    public static float HeroMarked { get; set; }

    /// <summary>How crowded the fight is, from 0 (few enemies) to 1.</summary>
    public static float Crowding { get; set; }

    /// <summary>How strongly (0 to 1) effects with <see cref="StepsBack"/> fade. Depends on the number of enemies near the hero, and reaches 1 before <see cref="Crowding"/>.</summary>
    public static float Danger { get; set; }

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
        if (!ReferenceEquals(best, active))
        {
            // Perspective and orthographic views can't be blended.
            bool cut = active is null || BlendTime <= 0 || best.IsOrthographic != camera.IsOrthographic
                || Vector3.Distance(now.Position, best.Position) > MaxBlendDistance;
            active = best;
            from = now;
            blended = cut ? 1 : 0;
        }
        else if (blended < 1)
            blended = MathF.Min(1, blended + Time.RealStep / MathF.Max(BlendTime, 0.001f));
        var target = new View(best.Position, best.Rotation, best.FieldOfView, best.OrthographicSize);
        float progress = blended * blended * (3 - 2 * blended);
        now = blended >= 1 ? target : new(
            Vector3.Lerp(from.Position, target.Position, progress), Quaternion.Slerp(from.Rotation, target.Rotation, progress),
            from.FieldOfView + (target.FieldOfView - from.FieldOfView) * progress,
            from.OrthographicSize + (target.OrthographicSize - from.OrthographicSize) * progress);
        var (eye, rotation) = AboveSlopes(best);
        camera.Transform.SetPose(eye, best.NoiseAmplitude == 0 ? rotation : rotation * Shake(best));
        camera.FieldOfView = now.FieldOfView;
        camera.IsOrthographic = best.IsOrthographic;
        camera.OrthographicSize = now.OrthographicSize;
        if (best.Distance is { } distance)
            camera.Focus = distance;
    }

    /// <summary>
    /// Returns the position and rotation of the camera. Where rising terrain would hide the target, the camera rises as well and looks down more steeply.
    /// </summary>
    private static (Vector3 Eye, Quaternion Rotation) AboveSlopes(VirtualCamera camera)
    {
        if (!camera.Follow.Alive() || camera.IsOrthographic)
        {
            rise = 0;
            return (now.Position, now.Rotation);
        }
        float targetRise = 0;
        var target = camera.Follow.Position;
        // Ignore targets below the terrain, in a cave or a pit. Such places have their own camera.
        if (Terrain.At(target) is { IsTiled: false } && Terrain.HeightAt(target) < target.Y + 1)
        {
            for (float share = 1; share > 0.3f; share -= 0.25f)
            {
                var between = Vector3.Lerp(target, now.Position, share);
                targetRise = MathF.Max(targetRise, (Terrain.HeightAt(between) - between.Y) / share + MinHeight);
            }
            // Behind a ledge, it is enough if the target's chest is visible over the edge.
            for (float share = 0.05f; share < 0.5f; share += 0.05f)
            {
                var between = Vector3.Lerp(target + new Vector3(0, ChestHeight, 0), now.Position, share);
                targetRise = MathF.Max(targetRise, MathF.Min(MaxLedgeRise, (Terrain.HeightAt(between) + 0.3f - between.Y) / share));
            }
        }
        rise += (targetRise - rise) * (1 - MathF.Pow(0.01f, Time.RealStep / RiseSeconds));
        if (rise < 0.02f)
            return (now.Position, now.Rotation);
        var toTarget = target - now.Position;
        float tilt = MathF.Atan2(rise - toTarget.Y, toTarget.Flat().Length()) - MathF.Atan2(-toTarget.Y, toTarget.Flat().Length());
        var angles = Rotations.ToEuler(now.Rotation);
        return (now.Position + Vector3.UnitY * rise, Rotations.FromEuler(angles.X + tilt * 180 / MathF.PI, angles.Y, angles.Z));
    }

    private static Quaternion Shake(VirtualCamera camera)
    {
        // Scaled for the game's camera shakes, which combine low frequencies with large amplitudes. They pause with the game.
        float time = (float)(Time.Now % 1000) * (8 + camera.NoiseFrequency * 60), strength = camera.NoiseAmplitude * 0.3f;
        return Rotations.FromEuler(
            strength * (MathF.Sin(time * 1.13f) + 0.5f * MathF.Sin(time * 2.71f + 1)),
            strength * (MathF.Sin(time * 0.91f + 2) + 0.5f * MathF.Sin(time * 2.33f)),
            strength * 0.5f * MathF.Sin(time * 1.47f + 4));
    }

    internal static void Reset()
    {
        active = null;
        Hero = null;
        blended = 1;
        rise = 0;
        BlendTime = 0.8f;
    }
}
