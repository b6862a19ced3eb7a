using System.Numerics;

namespace Engine;

/// <summary>Tweens for jumps, punches, shakes and paths.</summary>
public static class SpecialTweens
{
    /// <summary>Moves the object in one or more jumps. Each rises <paramref name="height"/> units above the straight line to the destination.</summary>
    public static Tween TweenJump(this Transform t, Vector3 to, float height, double seconds, int jumps = 1, bool isLocal = false)
    {
        Vector3? start = null;
        return Tweens.Progress(t, seconds, progress =>
        {
            start ??= isLocal ? t.LocalPosition : t.Position;
            float jumpProgress = progress >= 1 ? 0 : progress * jumps % 1;
            var at = start.Value + (to - start.Value) * progress + Vector3.UnitY * (height * 4 * jumpProgress * (1 - jumpProgress));
            if (isLocal)
                t.LocalPosition = at;
            else
                t.Position = at;
        });
    }

    /// <summary>Pushes the object, which then swings back and forth and returns to its original state.</summary>
    /// <param name="vibrato">Swings per second.</param>
    /// <param name="elasticity">Strength of the swings in the opposite direction: 0 for none, 1 for as strong as the push.</param>
    public static Tween TweenPunchPosition(this Transform t, Vector3 punch, double seconds, int vibrato = 10, float elasticity = 1) =>
        Displace(t, seconds, Punch(punch, seconds, vibrato, elasticity), static (t, change) => t.LocalPosition += change);

    /// <inheritdoc cref="TweenPunchPosition"/>
    public static Tween TweenPunchScale(this Transform t, Vector3 punch, double seconds, int vibrato = 10, float elasticity = 1) =>
        Displace(t, seconds, Punch(punch, seconds, vibrato, elasticity), static (t, change) => t.LocalScale += change);

    /// <inheritdoc cref="TweenPunchPosition"/>
    /// <param name="punch">Pitch, yaw and roll in degrees.</param>
    public static Tween TweenPunchRotation(this Transform t, Vector3 punch, double seconds, int vibrato = 10, float elasticity = 1) =>
        DisplaceRotation(t, seconds, Punch(punch, seconds, vibrato, elasticity));

    /// <summary>Shakes the object, which returns to its original state.</summary>
    /// <param name="vibrato">Movements per second.</param>
    /// <param name="randomness">Maximum random deviation in degrees: 0 shakes along a line, 90 or more in all directions.</param>
    public static Tween TweenShakePosition(this Transform t, Vector3 strength, double seconds, int vibrato = 10, float randomness = 90, bool fadesOut = true) =>
        Displace(t, seconds, Shake(strength, seconds, vibrato, randomness, fadesOut), static (t, change) => t.LocalPosition += change);

    /// <inheritdoc cref="TweenShakePosition"/>
    public static Tween TweenShakeScale(this Transform t, Vector3 strength, double seconds, int vibrato = 10, float randomness = 90, bool fadesOut = true) =>
        Displace(t, seconds, Shake(strength, seconds, vibrato, randomness, fadesOut), static (t, change) => t.LocalScale += change);

    /// <inheritdoc cref="TweenShakePosition"/>
    /// <param name="strength">Pitch, yaw and roll in degrees.</param>
    public static Tween TweenShakeRotation(this Transform t, Vector3 strength, double seconds, int vibrato = 10, float randomness = 90, bool fadesOut = true) =>
        DisplaceRotation(t, seconds, Shake(strength, seconds, vibrato, randomness, fadesOut));

    /// <summary>Moves the object from its current position through all points, along a smooth curve.</summary>
    /// <param name="secondsOrSpeed">Duration in seconds or, with <paramref name="bySpeed"/>, speed in units per second.</param>
    /// <param name="isClosed">Whether the curve leads back to its start.</param>
    /// <param name="lookAhead">How far ahead on the curve the object looks, as a fraction of its length (0 to 1). With 0, it keeps its rotation.</param>
    /// <param name="onPoint">Called at each point, with its index in the list.</param>
    public static Tween TweenPath(
        this Transform t, IReadOnlyList<Vector3> points, double secondsOrSpeed, bool isClosed = false,
        bool bySpeed = false, float lookAhead = 0, Action<int>? onPoint = null)
    {
        CurvePath? path = null;
        int reached = 0;
        double seconds = bySpeed ? Begin().Length / secondsOrSpeed : secondsOrSpeed;
        path = null;
        return Tweens.Progress(t, seconds, progress =>
        {
            path ??= Begin();
            t.Position = path[progress];
            if (lookAhead > 0 && progress < 1)
                t.LookAt(path[isClosed ? (progress + lookAhead) % 1 : progress + lookAhead]);
            while (onPoint is not null && reached < points.Count && progress >= path.ProgressOf(reached + 1) - 0.0001f)
                onPoint(reached++);
        });

        CurvePath Begin() => new([t.Position, .. points], isClosed);
    }

    private static Func<float, Vector3> Punch(Vector3 punch, double seconds, int vibrato, float elasticity)
    {
        int swings = Math.Max(2, (int)(vibrato * seconds));
        return progress =>
        {
            float swing = MathF.Sin(progress * swings * MathF.PI) * (1 - progress);
            return punch * (swing < 0 ? swing * elasticity : swing);
        };
    }

    private static Func<float, Vector3> Shake(Vector3 strength, double seconds, int vibrato, float randomness, bool fadesOut)
    {
        int jerks = Math.Max(2, (int)(vibrato * seconds));
        var positions = new Vector3[jerks + 1];
        float angle = Random.Shared.NextSingle() * MathF.Tau;
        for (int i = 1; i < jerks; i++)
        {
            // Turn around by roughly 180 degrees, so that each movement crosses the center.
            angle += MathF.PI + (Random.Shared.NextSingle() * 2 - 1) * randomness * Maths.DegreesToRadians;
            var (sin, cos) = MathF.SinCos(angle);
            float fade = fadesOut ? 1 - (float)i / jerks : 1;
            positions[i] = strength * new Vector3(cos, sin, MathF.Sin(angle * 1.7f + 1)) * fade;
        }
        return progress =>
        {
            float at = Math.Clamp(progress, 0, 1) * jerks;
            int i = Math.Min((int)at, jerks - 1);
            return Vector3.Lerp(positions[i], positions[i + 1], at - i);
        };
    }

    /// <summary>Adds a temporary offset on top of the object's other movements and removes it again at the end.</summary>
    private static Tween Displace(Transform t, double seconds, Func<float, Vector3> offset, Action<Transform, Vector3> add)
    {
        var now = Vector3.Zero;
        return Tweens.Progress(t, seconds, progress => Set(progress >= 1 ? Vector3.Zero : offset(progress))).Ease(Ease.Linear).OnStop(() => Set(Vector3.Zero));

        void Set(Vector3 next)
        {
            add(t, next - now);
            now = next;
        }
    }

    private static Tween DisplaceRotation(Transform t, double seconds, Func<float, Vector3> degrees)
    {
        var now = Quaternion.Identity;
        return Tweens.Progress(t, seconds, progress => Set(progress >= 1 ? Quaternion.Identity : Rotations.FromEuler(degrees(progress)))).Ease(Ease.Linear)
            .OnStop(() => Set(Quaternion.Identity));

        void Set(Quaternion next)
        {
            t.LocalRotation = Quaternion.Normalize(t.LocalRotation * Quaternion.Conjugate(now) * next);
            now = next;
        }
    }
}
