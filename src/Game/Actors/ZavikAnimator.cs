using System.Numerics;

namespace Game;

/// <summary>Plays the animations of an actor by name, with rules for interrupting and repeating them.</summary>
public class ZavikAnimator : Component
{
    /// <summary>Name of the animator parameter that changes the speed of abilities.</summary>
    public const string SpeedMultiplier = "AbilitySpeed";

    private const float AfterEnd = 0.01f;

    /// <summary>Progress (0 to 1) at which the clips of hits bend the body most.</summary>
    private const float HitPeak = 0.3f;

    /// <summary>Seconds until a hit that didn't interrupt the current animation begins to fade.</summary>
    private const float FlinchSeconds = 0.11f;

    /// <summary>The animator to control. By default, it is the body's animator.</summary>
    public Animator? animatorComponent;

    /// <summary>Kind of object, for objects without an animator. Only "Crate" has animations.</summary>
    public string animatorTag = "";

    /// <summary>The part that is animated if the object has no animator. By default, it is the object itself.</summary>
    public Transform? bodyTransform;

    [NotAuthored] public string currentAnimation = "";
    [NotAuthored] public bool currentAnimationIsUninterruptible;
    [NotAuthored] public int previousLayer = -1;

    private readonly List<LayerCache> layerCaches = [];
    private Action? endFlinch;

    private readonly record struct LayerCache(int layerIndex, float layerWeight);

    protected override void Created() => animatorComponent = animatorComponent.OrNull() ?? GetInChildren<Animator>();

    /// <summary>Plays an animation. Does nothing if it is already the current one, or if the current one can't be interrupted.</summary>
    /// <param name="isSpammable">Whether to play the animation again if it is already the current one.</param>
    /// <param name="isUnInterruptable">Whether only calls with <paramref name="isForced"/> can interrupt the animation.</param>
    /// <param name="layerWeight">Weight of the animation's layer. Other upper layers become invisible.</param>
    public void PlayAnim(
        string animationNameToPlay, bool isSpammable = false, bool isUnInterruptable = false, bool isForced = false, bool randomizedAnimationFrame = false,
        bool isCrossFade = false, int layer = 0, float layerWeight = 1, Action? doOnEnd = null)
    {
        if (!animatorComponent.Alive())
        {
            if (animatorTag.Length > 0)
                PlayNonSkinnedAnim(animationNameToPlay);
            return;
        }
        if (!isForced && (IsHeld || !isSpammable && animationNameToPlay == currentAnimation))
            return;

        if (previousLayer > 0 && previousLayer != layer)
            animatorComponent.Play(Animator.None, previousLayer);
        if (isCrossFade)
            animatorComponent.CrossFade(animationNameToPlay, layer: layer);
        else if (randomizedAnimationFrame)
            animatorComponent.PlayAtRandomTime(animationNameToPlay, layer);
        else
            animatorComponent.Play(animationNameToPlay, layer);
        for (int i = 1; i < Animator.LayerCount; i++)
            animatorComponent.SetLayerWeight(i, i == layer ? layerWeight : 0);
        currentAnimation = animationNameToPlay;
        previousLayer = layer;
        currentAnimationIsUninterruptible = isUnInterruptable;
        if (doOnEnd is not null)
            this.CallAfter(doOnEnd, GetAnimationDurationInSecondsDetailed(animationNameToPlay, layer) + AfterEnd);
    }

    /// <summary>Whether the current animation can only be interrupted by force.</summary>
    private bool IsHeld => currentAnimationIsUninterruptible && animatorComponent!.CurrentState().NormalizedTime < 1;

    /// <summary>Plays the clip of a hit. An attack continues, and the clip only bends the body for a moment.</summary>
    public void PlayHit(string clip)
    {
        const int layer = 2;
        if (!animatorComponent.Alive() || !IsHeld)
        {
            PlayAnim(clip, isSpammable: true);
            return;
        }
        animatorComponent.Play(clip, layer, HitPeak);
        animatorComponent.SetLayerWeight(layer, 0.5f);
        this.CallAfter(endFlinch ??= () => animatorComponent.Play(Animator.None, layer), FlinchSeconds);
    }

    /// <summary>Returns the length of a clip in seconds at normal speed, or 0 if it doesn't exist.</summary>
    public float GetAnimationDurationInSeconds(string animationName) =>
        animatorComponent.Alive() ? animatorComponent.ClipLength(animationName) : 0;

    /// <summary>Returns the length of an animation in seconds at its current speed, or 0 if it doesn't exist.</summary>
    public float GetAnimationDurationInSecondsDetailed(string animationName, int layer = 0)
    {
        float length = GetAnimationDurationInSeconds(animationName);
        if (length == 0)
            return 0;
        var state = animatorComponent!.CurrentState(layer);
        if (state.Name == animationName)
            length /= state.Speed;
        float ability = animatorComponent.GetFloat(SpeedMultiplier);
        return ability > 0 ? length / ability : length;
    }

    public string GetCurrentAnim() => currentAnimation;

    /// <summary>Forgets the current animation, so that the next one is always played.</summary>
    public void Flush()
    {
        currentAnimation = "";
        currentAnimationIsUninterruptible = false;
    }

    /// <summary>
    /// Plays a clip on a higher layer while the current animation continues below it. The clip is visible until another animation starts or
    /// <see cref="ResetLayerWeights"/> is called.
    /// </summary>
    public void PlayAbove(string clip)
    {
        const int layer = 1;
        if (!animatorComponent.Alive())
            return;
        animatorComponent.Play(clip, layer);
        animatorComponent.SetLayerWeight(layer, 1);
    }

    public void ResetLayerWeights()
    {
        if (!animatorComponent.Alive())
            return;
        for (int i = 1; i < Animator.LayerCount; i++)
            animatorComponent.SetLayerWeight(i, 0);
    }

    /// <summary>Hides the upper layers until <see cref="EnableLayers"/> is called.</summary>
    public void DisableLayers()
    {
        if (layerCaches.Count > 0 || !animatorComponent.Alive())
            return;
        for (int i = 1; i < Animator.LayerCount; i++)
            layerCaches.Add(new(i, animatorComponent.GetLayerWeight(i)));
        ResetLayerWeights();
    }

    public void EnableLayers()
    {
        if (animatorComponent.Alive())
            foreach (var (layer, weight) in layerCaches)
                animatorComponent.SetLayerWeight(layer, weight);
        layerCaches.Clear();
    }

    /// <summary>Plays an animation of an object without an animator. Only crates have one: they drop, get squashed and spring back.</summary>
    public void PlayNonSkinnedAnim(string animationNameToPlay)
    {
        if (animatorTag != "Crate" || animationNameToPlay != "Spawn")
            return;
        var body = bodyTransform.OrNull() ?? Transform;
        var shape = body.LocalScale;
        body.LocalPosition += Vector3.UnitY * 2;
        body.TweenScaleZ(shape.Z * 1.5f, 0.1).Ease(Ease.InQuad);
        body.TweenLocalY(0, 0.1).Ease(Ease.OutQuad);
        this.CallAfter(
            () =>
            {
                Tweens.Finish(body);
                body.TweenScale(new Vector3(1.5f, 1.5f, 0.5f) * shape, 0.1);
            },
            0.09f);
        this.CallAfter(
            () =>
            {
                Tweens.Finish(body);
                body.TweenScale(shape, 0.3).Ease(Ease.OutBack);
            },
            0.18f);
    }
}
