namespace Game;

/// <summary>Plays the named animations of an actor, with rules for interrupting and repeating.</summary>
public partial class ZavikAnimator : Component
{
    /// <summary>The parameter that speeds abilities up.</summary>
    public const string SpeedMultiplier = "AbilitySpeed";

    [NotAuthored] public Animator? animatorComponent;

    /// <summary>What a thing without an animator is ("Crate").</summary>
    public string animatorTag = "";

    public Transform? bodyTransform;

    [NotAuthored] public string currentAnimation = "";
    [NotAuthored] public bool currentAnimationIsUninterruptible;
    [NotAuthored] public int previousLayer = -1;

    /// <param name="isSpammable">May repeat the animation that plays.</param>
    /// <param name="isUnInterruptable">Nothing but a forced request ends it.</param>
    [NotBuilt]
    public void PlayAnim(
        string animationNameToPlay, bool isSpammable = false, bool isUnInterruptable = false, bool isForced = false, bool randomizedAnimationFrame = false,
        bool isCrossFade = false, int layer = 0, float layerWeight = 1, Action? doOnEnd = null) => NotBuilt.Report();

    /// <summary>The clip's own length; 0 for an unknown one.</summary>
    [NotBuilt]
    public float GetAnimationDurationInSeconds(string animationName)
    {
        NotBuilt.Report();
        return 0;
    }

    /// <summary>The length at the present speed.</summary>
    [NotBuilt]
    public float GetAnimationDurationInSecondsDetailed(string animationName, int layer = 0)
    {
        NotBuilt.Report();
        return 0;
    }

    public string GetCurrentAnim() => currentAnimation;

    /// <summary>Forgets the last request, so that the next one plays even if it repeats it.</summary>
    [NotBuilt]
    public void Flush() => NotBuilt.Report();

    [NotBuilt]
    public void ResetLayerWeights() => NotBuilt.Report();

    /// <summary>Empties the upper layers until <see cref="EnableLayers"/>.</summary>
    [NotBuilt]
    public void DisableLayers() => NotBuilt.Report();

    [NotBuilt]
    public void EnableLayers() => NotBuilt.Report();

    [NotBuilt]
    public void PlayNonSkinnedAnim(string animationNameToPlay) => NotBuilt.Report();
}
