using System.Numerics;

namespace Game;

/// <summary>
/// A text that floats above the fight, such as a damage number. It moves and fades on its own, and then returns to the <see cref="FloatingTextManager"/>.
/// </summary>
public sealed class FloatingText : Component
{
    private const float ShakesPerSecond = 20;
    private const float RiseHeight = 1.85f;
    private const float FallDepth = 3;

    /// <summary>When a message starts to fade, as a fraction (0 to 1) of its duration.</summary>
    private const float MessageFadeStart = 0.625f;

    /// <summary>Extra seconds until players notice a message in a fight.</summary>
    private const float NoticeSeconds = 0.5f;

    /// <summary>How long the text takes to move away from other texts, in seconds.</summary>
    private const float SideStepSeconds = 0.11f;

    /// <summary>How much larger than its final size a number is when it bounces.</summary>
    private const float Bounce = 1.25f;

    private enum Motion
    {
        Rise,
        Fall,
        Follow,
    }

    public Label label = null!;

    private Motion motion;
    private float duration;
    private bool realTime;
    private bool isCritical;
    private bool pops;

    // Seconds since the start: `fadeAge` is for fading, which can continue while the game is paused. `moveAge` is for movement, which can't.
    private float fadeAge;
    private float moveAge;

    private Vector3 start;
    private Vector3 displacement;
    private Transform? target;
    private Vector3 sinking;
    private int shakes;
    private Vector3 shake;

    /// <summary>Offset that keeps this text from covering other texts.</summary>
    private Vector3 sideOffset;

    /// <summary>Offset that keeps a number from covering the hero, along the camera's right and up axes.</summary>
    private Vector2 clearance;

    /// <summary>Size factor. If there are many numbers, the ordinary ones shrink, so that critical hits and the fight stay visible.</summary>
    private float weight = 1;

    /// <summary>Returns the duration of a message that players can read before it fades.</summary>
    /// <param name="atLeast">Minimum duration in seconds.</param>
    public static float DurationFor(string message, float atLeast) => MathF.Max(atLeast, (NoticeSeconds + ST.ReadingSeconds(message)) / MessageFadeStart);

    /// <summary>Height of the letters in units.</summary>
    public float Size
    {
        get => label.FontSize * label.Transform.LocalScale.Y;
        set => label.FontSize = value / label.Transform.LocalScale.Y;
    }

    /// <summary>
    /// Position of the text during most of its movement, along the camera's right and up axes. If the text follows a target, the position is relative to the
    /// target.
    /// </summary>
    internal Vector2 ExpectedPosition { get; private set; }

    /// <summary>Half the final size of the text, along the camera's right and up axes.</summary>
    internal Vector2 FinalHalfSize { get; private set; }

    /// <summary>Half the current size of the text in units.</summary>
    internal Vector2 HalfSize => label.RoughSize * (label.Transform.Scale.X / 2);

    /// <summary>Chooses an offset and a size for the text, so that it covers neither other texts nor the hero.</summary>
    internal void KeepClearOf(FloatingText[] others, int count)
    {
        if (GameCamera.World.OrNull()?.Transform is not { } camera)
            return;
        var expected = motion switch
        {
            Motion.Rise when !isCritical => start + displacement * 0.3f + Vector3.UnitY * (RiseHeight * 0.84f),
            Motion.Fall => start + displacement * 0.3f,
            Motion.Follow => displacement,
            _ => start,
        };
        // Texts that follow a target move together, so they only have to avoid each other.
        bool follows = motion == Motion.Follow;
        if (follows)
        {
            int followingCount = 0;
            for (int i = 0; i < count; i++)
                if (others[i].motion == Motion.Follow)
                    followingCount++;
            weight = Math.Clamp(1.16f - 0.08f * followingCount, 0.5f, 1);
        }
        else if (!isCritical)
            weight = Math.Clamp(1.1f - 0.02f * count, 0.65f, 1);
        FinalHalfSize = new Vector2(label.PreferredWidth * label.Transform.LocalScale.X, Size) * (weight / 2);
        var middle = new Vector2(Vector3.Dot(expected, camera.Right), Vector3.Dot(expected, camera.Up));
        var step = FinalHalfSize * new Vector2(follows ? 2 : 1.16f, 1.96f);
        var hero = follows ? null : HeroSpace.Center(camera);
        foreach (var position in follows ? positionsBeside : positions)
        {
            ExpectedPosition = middle + position * step;
            if (IsFree(ExpectedPosition))
                break;
        }
        var shift = ExpectedPosition - middle;
        sideOffset = camera.Right * shift.X + camera.Up * shift.Y;

        bool IsFree(Vector2 candidate)
        {
            const float sizeShare = 0.92f;
            if (hero is { } center && Overlap(center, candidate, HeroSpace.HalfSize + FinalHalfSize * Bounce))
                return false;
            for (int i = 0; i < count; i++)
            {
                var other = others[i];
                bool mustAvoid = follows == (other.motion == Motion.Follow);
                if (mustAvoid && Overlap(other.ExpectedPosition, candidate, (other.FinalHalfSize + FinalHalfSize) * sizeShare))
                    return false;
            }
            return true;
        }

        static bool Overlap(Vector2 a, Vector2 b, Vector2 minDistance)
        {
            var distance = Vector2.Abs(a - b);
            return distance.X < minDistance.X && distance.Y < minDistance.Y;
        }
    }

    /// <summary>Offsets at which a text looks for free space, in columns and rows. The nearest come first, and higher rows come before other columns.</summary>
    private static readonly Vector2[] positions =
        [.. from x in Enumerable.Range(-3, 7) from y in Enumerable.Range(0, 7) orderby 1.5f * Math.Abs(x) + y select new Vector2(x, y)];

    /// <summary>Offsets for texts that follow the hero: first to the sides, then in the rows below.</summary>
    private static readonly Vector2[] positionsBeside = [.. from y in Enumerable.Range(0, 3) from x in new[] { 0, 1, -1, 2, -2 } select new Vector2(x, -y)];

    /// <summary>Changes the position from which the text rises.</summary>
    internal void StartFrom(Vector3 position)
    {
        start = position;
        sideOffset = default;
        clearance = default;
    }

    /// <summary>Makes the text pop up, rise and fall. Critical hits shake in place instead.</summary>
    public void Rise(float seconds, bool timeScaleIndependent, bool critical)
    {
        var offset = Rng.InDisc() * 1.5f;
        Begin(Motion.Rise, seconds, timeScaleIndependent, critical, popsUp: true, critical ? Vector3.Zero : new(offset.X, -1.5f, offset.Y));
    }

    /// <summary>Makes the text drop. Used for damage over time.</summary>
    public void Fall(float seconds, bool timeScaleIndependent) =>
        Begin(Motion.Fall, seconds, timeScaleIndependent, critical: false, popsUp: false, -Vector3.UnitY * FallDepth);

    /// <summary>Makes the text sink slowly next to a target.</summary>
    public void Follow(float seconds, bool timeScaleIndependent, bool critical, Transform? snapTo, bool pops, bool isRandomOffset)
    {
        target = snapTo;
        sinking = -Vector3.UnitY * FallDepth;
        var randomOffset = isRandomOffset ? Transform.Right * Rng.Between(-0.4f, 0.4f) + Transform.Up * Rng.Between(-0.4f, 0.4f) : Vector3.Zero;
        Begin(Motion.Follow, seconds, timeScaleIndependent, critical && pops, pops, new Vector3(0.85f, -FallDepth, 0) + randomOffset);
    }

    protected override void Frame()
    {
        fadeAge += realTime ? Time.RealStep : Time.Step;
        moveAge += Time.Step;
        Show();
    }

    private void Begin(Motion kind, float seconds, bool timeScaleIndependent, bool critical, bool popsUp, Vector3 goal)
    {
        motion = kind;
        duration = seconds;
        realTime = timeScaleIndependent;
        isCritical = critical;
        pops = popsUp;
        displacement = goal;
        fadeAge = 0;
        moveAge = 0;
        shakes = 0;
        shake = Vector3.Zero;
        sideOffset = Vector3.Zero;
        clearance = default;
        FinalHalfSize = default;
        weight = 1;
        start = Transform.Position;
        Object.Active = true;
        Show();
    }

    private void Show()
    {
        // When fading starts and how long it takes, as fractions (0 to 1) of the duration.
        var (fadeStart, fadeLength) = motion switch
        {
            Motion.Rise => (0.5f, 0.125f),
            Motion.Fall => (0.25f, 0.25f),
            _ => (pops ? 1 : MessageFadeStart, 0.125f),
        };
        float progress = fadeAge / duration;
        if (progress >= fadeStart + fadeLength)
        {
            ST.FloatingTextManager.Return(this);
            return;
        }
        label.Alpha = Ease.OutQuad.At(Maths.Clamp01(progress * 8)) * (1 - Ease.OutQuad.At(Maths.Clamp01((progress - fadeStart) / fadeLength)));
        Tremble();
        float startScale = motion == Motion.Rise ? isCritical ? 2 : 1.5f : isCritical ? 1.85f : 1.35f;
        float scale = pops ? Maths.Lerp(startScale, 1, Ease.OutBounce.At(Maths.Clamp01(progress * 2))) : 1;
        Transform.LocalScale = new(scale * weight + (motion == Motion.Follow ? shake.X * 0.12f : 0));
        Move();
        if (FinalHalfSize != default && GameCamera.World.OrNull()?.Transform is { } camera)
            KeepClearOfHero(camera, scale);
    }

    /// <summary>Moves a text aside if it would cover the fighting hero. While it is still too large at the beginning, it is hardly visible.</summary>
    private void KeepClearOfHero(Transform camera, float scale)
    {
        if (HeroSpace.Center(camera) is { } hero)
        {
            var offset = new Vector2(Vector3.Dot(Transform.Position, camera.Right), Vector3.Dot(Transform.Position, camera.Up)) - hero;
            clearance += HeroSpace.WayOut(offset + clearance, FinalHalfSize * Bounce, canSink: motion == Motion.Follow);
            label.Alpha *= HeroSpace.OpacityOf(offset + clearance, FinalHalfSize * scale);
        }
        // A text that has given way doesn't return, not even when the fight ends. Otherwise it could move back and forth.
        Transform.Position += camera.Right * clearance.X + camera.Up * clearance.Y;
    }

    private void Move()
    {
        float progress = Maths.Clamp01(moveAge / duration);
        var from = start + sideOffset * Ease.OutCubic.At(Maths.Clamp01(moveAge / SideStepSeconds));
        switch (motion)
        {
            case Motion.Rise when isCritical:
                Transform.Position = from + shake * 0.125f;
                break;
            case Motion.Rise:
                Transform.Position = from + displacement * progress + Vector3.UnitY * (4 * RiseHeight * progress * (1 - progress));
                break;
            case Motion.Fall:
                Transform.Position = from + displacement * Ease.InQuad.At(Maths.Clamp01(progress * 2));
                break;
            case Motion.Follow:
                // A target can disappear while the text is visible, such as a health globe that the hero picks up.
                if (target.Alive())
                    start = target.Position;
                Transform.Position = start + displacement - sinking + sideOffset;
                // Keep messages on the screen, so that they can be read. Damage numbers disappear too quickly for this to matter.
                if (!pops && GameCamera.World.OrNull() is { } camera)
                    Transform.Position = WorldLabel.InPicture(
                        camera, Transform.Position, MathF.Min(label.PreferredWidth, label.Rect.Width) * label.Transform.LocalScale.X);
                sinking *= 1 - Maths.Clamp01(Time.Step * 0.7f);
                break;
        }
    }

    /// <summary>Shakes the text of a critical hit several times per second. Stops while the game is paused.</summary>
    private void Tremble()
    {
        if (!isCritical || (int)(moveAge * ShakesPerSecond) is var count && count == shakes)
            return;
        shakes = count;
        shake = Rng.OnSphere();
    }
}
