namespace Game;

/// <summary>The animation for an <see cref="AnimationType"/>.</summary>
/// <param name="isState">Whether the animation is controlled by a bool or int parameter instead of a trigger.</param>
public sealed class AnimationModel(string animName, bool isState, bool isNoninterruptable = false, bool shouldResetWhenTriggeredAgain = false)
{
    public readonly string animName = animName;
    public readonly bool isState = isState;
    public bool isNoninterruptable = isNoninterruptable;
    public bool shouldResetWhenTriggeredAgain = shouldResetWhenTriggeredAgain;
}

/// <summary>Plays the animations that the hero's movement states request.</summary>
public class CharAnimator : Component
{
    private const int Variants = 4;

    private readonly Dictionary<AnimationType, AnimationModel> animations = [];

    [NotAuthored] public Animator? animator;
    [NotAuthored] public AnimationType currentAnimationType = AnimationType.Idle;

    protected override void Created()
    {
        animator = GetInChildren<Animator>();
        SetUp();
    }

    /// <summary>Registers all animations. The death and the dance are chosen at random for each character.</summary>
    public void SetUp()
    {
        foreach (var type in Enum.GetValues<AnimationType>())
            RegisterAnimation(type, type switch
            {
                AnimationType.Run => new("Running", isState: false),
                AnimationType.Death => new("Death" + Rng.Whole(1, Variants), isState: false, isNoninterruptable: true),
                AnimationType.Dance => new("Dance" + Rng.Whole(1, Variants), isState: false),
                _ => new(type.ToString(), isState: false),
            });
    }

    public void RegisterAnimation(AnimationType animationType, AnimationModel model) => animations[animationType] = model;

    /// <param name="level">
    /// Only used for animations that are controlled by a parameter: −1 sets a bool parameter to <paramref name="active"/>, and any other number is the value of
    /// an int parameter.
    /// </param>
    /// <param name="interrupt">Whether to end even an animation that normally can't be interrupted.</param>
    public void SetAnimation(AnimationType animationType, int level = -1, bool active = true, bool interrupt = false, bool isRandomized = false)
    {
        if (!animator.Alive() || !animations.TryGetValue(animationType, out var next))
            return;
        var current = animations[currentAnimationType];
        if (current.isNoninterruptable && !interrupt)
            return;
        if (!current.isState && !next.isState)
        {
            if (animationType == currentAnimationType && !next.shouldResetWhenTriggeredAgain)
                return;
            animator.ResetTrigger(current.animName);
        }
        bool isStopping = (currentAnimationType, animationType) is (AnimationType.Run, AnimationType.Idle);
        currentAnimationType = animationType;
        if (next.isState && level == -1)
            animator.SetBool(next.animName, active);
        else if (next.isState)
            animator.SetInteger(next.animName, level);
        else if (isRandomized)
            animator.PlayAtRandomTime(next.animName);
        else
            animator.SetTrigger(isStopping ? "Stop" : next.animName);
    }
}
