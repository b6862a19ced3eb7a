using System.Numerics;

namespace Game;

/// <summary>Animates an element when it appears, and optionally for as long as it is shown.</summary>
public class GenericAnimator : Component
{
    public enum GenericAppearance
    {
        None = 0,
        FadeIn = 1,
        ScaleUpIn = 2,
        ScaleDownIn = 3,
        SlideInLeft = 4,
        SlideInRight = 5,
        SlideInTop = 6,
        SlideInBottom = 7,
        RotateInLeft = 8,
        RotateInRight = 9,
    }

    public enum GenericWhileAlive
    {
        None = 0,
        Hover = 1,
        ScaleUpAndDown = 2,
    }

    public Ease appearEase = Ease.InOutSine;

    /// <summary>Animations that play when the element appears, all at the same time.</summary>
    public List<GenericAppearance> appearances = [GenericAppearance.FadeIn];
    public GenericWhileAlive whileAlive;

    /// <summary>Seconds until the element has appeared.</summary>
    public float appearDuration = 0.4f;

    /// <summary>How long one movement back and forth takes, in seconds.</summary>
    public float whileAliveLoopDuration = 3;
    public float slideDistance = 100;
    public float hoverAmplitude = 10;

    /// <summary>How much the element grows when it pulses, as a fraction (0 to 1) of its size.</summary>
    public float scaleAmplitude = 0.1f;
    public bool playOnEnable = true;
    private Vector3 _originalPos, _originalScale = Vector3.One;
    private Quaternion _originalRot = Quaternion.Identity;
    private CanvasGroup? _canvasGroup;
    private Tween _whileAliveTween;
    private Tween entrance;

    public void Play()
    {
        StopAll();
        entrance = Tweens.Sequence(Transform);
        foreach (var appearance in appearances)
            if (Begin(appearance) is { } tween)
                entrance.Insert(0, tween.Ease(appearEase));
        if (appearances.Contains(GenericAppearance.FadeIn))
            entrance.Ease(appearEase);
        entrance.OnEnd(StartWhileAlive);
    }

    /// <summary>Not used by the game: multiplies all durations and distances by random factors, so that similar elements don't move in sync.</summary>
    public void RandomizeValues()
    {
        appearDuration *= Factor();
        whileAliveLoopDuration *= Factor();
        slideDistance *= Factor();
        hoverAmplitude *= Factor();
        scaleAmplitude = Math.Clamp(scaleAmplitude * Factor(), 0, 1);

        static float Factor() => Rng.Between(0.5f, 1.5f);
    }

    /// <summary>Not used by the game.</summary>
    public void AddPercentToValues(float percent)
    {
        float factor = 1 + percent / 100;
        appearDuration *= factor;
        whileAliveLoopDuration *= factor;
        slideDistance *= factor;
        hoverAmplitude *= factor;
        scaleAmplitude = Math.Clamp(scaleAmplitude * factor, 0, 1);
    }

    protected override void Created()
    {
        _originalPos = Transform.LocalPosition;
        _originalScale = Transform.LocalScale;
        _originalRot = Transform.LocalRotation;
        _canvasGroup = Get<CanvasGroup>();
    }

    protected override void Activated()
    {
        if (playOnEnable)
            Play();
    }

    protected override void Deactivated()
    {
        StopAll();
        // Otherwise the next loop would start here, and the element would move less each time it is shown.
        if (whileAlive == GenericWhileAlive.Hover)
            Transform.LocalPosition = Transform.LocalPosition with { Y = _originalPos.Y };
        else if (whileAlive == GenericWhileAlive.ScaleUpAndDown)
            Transform.LocalScale = _originalScale;
    }

    private void StopAll()
    {
        entrance.Stop();
        _whileAliveTween.Stop();
        Tweens.Stop(Transform);
        Tweens.Stop(_canvasGroup);
    }

    /// <summary>Creates the tween for one animation and applies its start value. Returns null for <see cref="GenericAppearance.None"/>.</summary>
    private Tween? Begin(GenericAppearance appearance)
    {
        switch (appearance)
        {
            case GenericAppearance.None:
                return null;
            case GenericAppearance.FadeIn:
                _canvasGroup ??= Object.GetOrAdd<CanvasGroup>();
                return _canvasGroup.TweenAlpha(1, appearDuration).From(0);
            case GenericAppearance.ScaleUpIn:
                return Transform.TweenScale(_originalScale, appearDuration).From(Vector3.Zero);
            case GenericAppearance.ScaleDownIn:
                return Transform.TweenScale(_originalScale, appearDuration).From(_originalScale * 1.25f);
            case GenericAppearance.SlideInLeft:
                return Slide(-Vector3.UnitX);
            case GenericAppearance.SlideInRight:
                return Slide(Vector3.UnitX);
            case GenericAppearance.SlideInTop:
                return Slide(Vector3.UnitY);
            case GenericAppearance.SlideInBottom:
                return Slide(-Vector3.UnitY);
            case GenericAppearance.RotateInLeft:
                return Rotate(270);
            case GenericAppearance.RotateInRight:
                return Rotate(-270);
            default:
                throw new ArgumentOutOfRangeException(nameof(appearance), appearance, null);
        }

        Tween Slide(Vector3 side) => Transform.TweenLocalPosition(_originalPos, appearDuration).From(_originalPos + side * slideDistance);

        Tween Rotate(float degrees) => Transform.TweenLocalRotation(_originalRot, appearDuration)
            .From(Transform.LocalRotation * Rotations.FromEuler(0, 0, degrees));
    }

    private void StartWhileAlive()
    {
        _whileAliveTween.Stop();
        if (whileAlive == GenericWhileAlive.None)
            return;
        double half = whileAliveLoopDuration / 2;
        _whileAliveTween = (whileAlive == GenericWhileAlive.Hover
                ? Transform.TweenLocalY(_originalPos.Y + hoverAmplitude, half)
                : Transform.TweenScale(_originalScale * (1 + scaleAmplitude), half))
            .Ease(Ease.InOutSine).Loops(-1, LoopMode.BackAndForth);
    }
}
