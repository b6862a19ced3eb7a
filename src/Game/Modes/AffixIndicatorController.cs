using System.Numerics;

namespace Game;

/// <summary>Tells on the ground where a hazard will strike. It plays once and is gone.</summary>
public partial class AffixIndicatorController : Component
{
    /// <summary>A strip forward from its start.</summary>
    public record struct LineIndicator
    {
        public Vector3 startPosition;
        public Quaternion rotation;
        public float width, length;

        /// <summary>Grows out of its start.</summary>
        public bool fadeInBySizeLength;

        /// <summary>Its start runs to its end.</summary>
        public bool fadeOutBySizeLength;

        public bool fadeInBySizeWidth, fadeOutBySizeWidth;
        public bool fadeInByAlpha, fadeOutByAlpha;

        /// <summary>Without them it is there, or gone, at once.</summary>
        public bool fadeIn, fadeOut;

        public float fadeInDuration, fadeOutDuration, stayDuration;

        /// <summary>Seconds in which others strike before it: so long it is pale.</summary>
        public float waitsFor;
    }

    public record struct CircleIndicator
    {
        public Vector3 position;
        public float radius;

        /// <summary>With a turning ring around it.</summary>
        public bool border;

        public bool fadeInBySizeRadius, fadeOutBySizeRadius;
        public bool fadeInByAlpha, fadeOutByAlpha;

        /// <summary>Without them it is there, or gone, at once.</summary>
        public bool fadeIn, fadeOut;

        public float fadeInDuration, fadeOutDuration, stayDuration;
    }

    private const float LineAlpha = 0.5f, PaleAlpha = 0.16f, BorderAlpha = 0.5f, FillAlpha = 0.25f;

    /// <summary>Share of the time until the blow in which the field grows; then it waits at full size.</summary>
    private const float Growing = 0.8f;

    // A strip has the first, a circle the others.
    public GroundShape? line;
    public GroundShape? border;
    public GroundShape? fill;

    /// <param name="duration">Until the blow.</param>
    public static LineIndicator GetGenericLineIndicator(Vector3 startPosition, Quaternion rotation, float width, float length, float duration) => new()
    {
        startPosition = startPosition,
        rotation = rotation,
        width = width,
        length = length,
        fadeInBySizeLength = true,
        fadeOutBySizeLength = true,
        fadeInByAlpha = true,
        fadeIn = true,
        fadeOut = true,
        fadeInDuration = duration * Growing,
        fadeOutDuration = 0.2f,
        stayDuration = duration * (1 - Growing),
    };

    /// <param name="duration">Until the blow.</param>
    public static CircleIndicator GetGenericCircleIndicator(Vector3 position, float radius, float duration) => new()
    {
        position = position,
        radius = radius,
        fadeInBySizeRadius = true,
        fadeInByAlpha = true,
        fadeOutByAlpha = true,
        fadeIn = true,
        fadeOut = true,
        fadeInDuration = duration * Growing,
        fadeOutDuration = 0.25f,
        stayDuration = duration * (1 - Growing),
    };

    public AffixIndicatorController SetLine(LineIndicator lineIndicator)
    {
        var mark = lineIndicator;
        var strip = line!;
        Transform.SetPose(mark.startPosition, mark.rotation);
        strip.Size = new(mark.width, mark.length);
        var play = Tweens.Sequence(this).OnEnd(Object.Destroy);
        if (mark.fadeIn)
        {
            if (mark.fadeInBySizeLength)
                play.Join(Length(mark.length, mark.fadeInDuration).From(0));
            if (mark.fadeInBySizeWidth)
                play.Join(Width(mark.width, mark.fadeInDuration).From(0));
            if (mark.fadeInByAlpha)
                play.Join(Fade(strip, LineAlpha, mark.fadeInDuration).From(0));
        }
        if (mark.waitsFor > 0)
            Fade(strip, strip.Alpha, 0.15).From(PaleAlpha).Delay(mark.waitsFor);
        // After this empty wait everything that is joined begins together, when the mark has stood long enough.
        play.Wait(mark.stayDuration).Wait(0);
        if (mark.fadeOut)
        {
            if (mark.fadeOutBySizeLength)
                play.Join(Length(0, mark.fadeOutDuration).OnStep(_ => strip.Transform.LocalPosition = Vector3.UnitZ * (mark.length - strip.Size.Y)));
            if (mark.fadeOutBySizeWidth)
                play.Join(Width(0, mark.fadeOutDuration));
            if (mark.fadeOutByAlpha)
                play.Join(Fade(strip, 0, mark.fadeOutDuration));
        }
        return this;

        Tween Length(float to, double seconds) => Tweens.To(strip, () => strip.Size.Y, length => strip.Size = strip.Size with { Y = length }, to, seconds);

        Tween Width(float to, double seconds) => Tweens.To(strip, () => strip.Size.X, width => strip.Size = strip.Size with { X = width }, to, seconds);
    }

    public AffixIndicatorController SetCircle(CircleIndicator circleIndicator)
    {
        var mark = circleIndicator;
        var (ring, disc) = (border!, fill!);
        Transform.Position = mark.position;
        ring.Radius = disc.Radius = mark.radius;
        ring.Object.Active = mark.border;
        Tweens.To(ring, () => ring.DashOffset, offset => ring.DashOffset = offset, 1, 1).From(0).Ease(Ease.Linear).Loops(-1);
        var play = Tweens.Sequence(this).OnEnd(Object.Destroy);
        if (mark.fadeIn)
        {
            if (mark.fadeInBySizeRadius)
                play.Join(Grow(mark.radius, mark.fadeInDuration).From(0));
            if (mark.fadeInByAlpha)
                play.Join(Fade(ring, BorderAlpha, mark.fadeInDuration).From(0)).Join(Fade(disc, FillAlpha, mark.fadeInDuration).From(0));
        }
        play.Wait(mark.stayDuration).Wait(0);
        if (mark.fadeOut)
        {
            if (mark.fadeOutBySizeRadius)
                play.Join(Grow(0, mark.fadeOutDuration));
            if (mark.fadeOutByAlpha)
                play.Join(Fade(ring, 0, mark.fadeOutDuration)).Join(Fade(disc, 0, mark.fadeOutDuration));
        }
        return this;

        Tween Grow(float to, double seconds) => Tweens.To(disc, () => disc.Radius, radius => ring.Radius = disc.Radius = radius, to, seconds);
    }

    private static Tween Fade(GroundShape shape, float to, double seconds) =>
        Tweens.To(shape, () => shape.Alpha, alpha => shape.Alpha = alpha, to, seconds);
}
