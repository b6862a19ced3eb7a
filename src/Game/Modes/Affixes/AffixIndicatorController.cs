using System.Numerics;

namespace Game;

/// <summary>Shows a danger zone on the ground, and destroys itself afterward.</summary>
public class AffixIndicatorController : Component
{
    /// <summary>A strip that extends forward from its start position.</summary>
    public record struct LineIndicator
    {
        public Vector3 startPosition;
        public Quaternion rotation;
        public float width, length;

        /// <summary>Whether the strip grows from its start.</summary>
        public bool fadeInBySizeLength;

        /// <summary>Whether the strip shrinks toward its end.</summary>
        public bool fadeOutBySizeLength;

        public bool fadeInBySizeWidth, fadeOutBySizeWidth;
        public bool fadeInByAlpha, fadeOutByAlpha;

        /// <summary>Whether the strip fades in and out in the ways selected above. Otherwise it appears and disappears immediately.</summary>
        public bool fadeIn, fadeOut;

        public float fadeInDuration, fadeOutDuration, stayDuration;

        /// <summary>How long other danger zones are more urgent, in seconds. This one is paler during that time.</summary>
        public float waitsFor;
    }

    public record struct CircleIndicator
    {
        public Vector3 position;
        public float radius;

        /// <summary>Whether the circle has a rotating border.</summary>
        public bool border;

        public bool fadeInBySizeRadius, fadeOutBySizeRadius;
        public bool fadeInByAlpha, fadeOutByAlpha;

        /// <summary>Whether the circle fades in and out in the ways selected above. Otherwise it appears and disappears immediately.</summary>
        public bool fadeIn, fadeOut;

        public float fadeInDuration, fadeOutDuration, stayDuration;
    }

    private const float LineAlpha = 0.5f, PaleAlpha = 0.16f, BorderAlpha = 0.5f, FillAlpha = 0.25f;

    /// <summary>Fraction (0 to 1) of the time before the hit during which the danger zone grows. Afterward, it stays at full size.</summary>
    private const float GrowShare = 0.8f;

    // A strip has only a line. A circle has only a border and a fill.
    public GroundShape? line;
    public GroundShape? border;
    public GroundShape? fill;

    /// <param name="duration">Seconds until the hit.</param>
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
        fadeInDuration = duration * GrowShare,
        fadeOutDuration = 0.2f,
        stayDuration = duration * (1 - GrowShare),
    };

    /// <param name="duration">Seconds until the hit.</param>
    public static CircleIndicator GetGenericCircleIndicator(Vector3 position, float radius, float duration) => new()
    {
        position = position,
        radius = radius,
        fadeInBySizeRadius = true,
        fadeInByAlpha = true,
        fadeOutByAlpha = true,
        fadeIn = true,
        fadeOut = true,
        fadeInDuration = duration * GrowShare,
        fadeOutDuration = 0.25f,
        stayDuration = duration * (1 - GrowShare),
    };

    public AffixIndicatorController SetLine(LineIndicator lineIndicator)
    {
        var zone = lineIndicator;
        var strip = line!;
        Transform.SetPose(zone.startPosition, zone.rotation);
        strip.Size = new(zone.width, zone.length);
        var play = Tweens.Sequence(this).OnEnd(Object.Destroy);
        if (zone.fadeIn)
        {
            if (zone.fadeInBySizeLength)
                play.Join(Length(zone.length, zone.fadeInDuration).From(0));
            if (zone.fadeInBySizeWidth)
                play.Join(Width(zone.width, zone.fadeInDuration).From(0));
            if (zone.fadeInByAlpha)
                play.Join(Fade(strip, LineAlpha, zone.fadeInDuration).From(0));
        }
        if (zone.waitsFor > 0)
            Fade(strip, strip.Alpha, 0.15).From(PaleAlpha).Delay(zone.waitsFor);
        // The second wait has no duration. It only gives the tweens joined below a common start.
        play.Wait(zone.stayDuration).Wait(0);
        if (zone.fadeOut)
        {
            if (zone.fadeOutBySizeLength)
                play.Join(Length(0, zone.fadeOutDuration).OnStep(_ => strip.Transform.LocalPosition = Vector3.UnitZ * (zone.length - strip.Size.Y)));
            if (zone.fadeOutBySizeWidth)
                play.Join(Width(0, zone.fadeOutDuration));
            if (zone.fadeOutByAlpha)
                play.Join(Fade(strip, 0, zone.fadeOutDuration));
        }
        return this;

        Tween Length(float to, double seconds) => Tweens.To(strip, () => strip.Size.Y, length => strip.Size = strip.Size with { Y = length }, to, seconds);

        Tween Width(float to, double seconds) => Tweens.To(strip, () => strip.Size.X, width => strip.Size = strip.Size with { X = width }, to, seconds);
    }

    public AffixIndicatorController SetCircle(CircleIndicator circleIndicator)
    {
        var zone = circleIndicator;
        var (ring, disc) = (border!, fill!);
        Transform.Position = zone.position;
        ring.Radius = disc.Radius = zone.radius;
        ring.Object.Active = zone.border;
        Tweens.To(ring, () => ring.DashOffset, offset => ring.DashOffset = offset, 1, 1).From(0).Ease(Ease.Linear).Loops(-1);
        var play = Tweens.Sequence(this).OnEnd(Object.Destroy);
        if (zone.fadeIn)
        {
            if (zone.fadeInBySizeRadius)
                play.Join(Grow(zone.radius, zone.fadeInDuration).From(0));
            if (zone.fadeInByAlpha)
                play.Join(Fade(ring, BorderAlpha, zone.fadeInDuration).From(0)).Join(Fade(disc, FillAlpha, zone.fadeInDuration).From(0));
        }
        play.Wait(zone.stayDuration).Wait(0);
        if (zone.fadeOut)
        {
            if (zone.fadeOutBySizeRadius)
                play.Join(Grow(0, zone.fadeOutDuration));
            if (zone.fadeOutByAlpha)
                play.Join(Fade(ring, 0, zone.fadeOutDuration)).Join(Fade(disc, 0, zone.fadeOutDuration));
        }
        return this;

        Tween Grow(float to, double seconds) => Tweens.To(disc, () => disc.Radius, radius => ring.Radius = disc.Radius = radius, to, seconds);
    }

    private static Tween Fade(GroundShape shape, float to, double seconds) =>
        Tweens.To(shape, () => shape.Alpha, alpha => shape.Alpha = alpha, to, seconds);
}
