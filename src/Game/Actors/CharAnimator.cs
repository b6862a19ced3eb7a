namespace Game;

/// <summary>What a kind of movement plays.</summary>
/// <param name="isState">A bool or int parameter instead of a trigger.</param>
public sealed class AnimationModel(string animName, bool isState, bool isNoninterruptable = false, bool shouldResetWhenTriggeredAgain = false)
{
    public readonly string animName = animName;
    public readonly bool isState = isState;
    public bool isNoninterruptable = isNoninterruptable;
    public bool shouldResetWhenTriggeredAgain = shouldResetWhenTriggeredAgain;
}

/// <summary>Lets the hero's movement states choose what his body plays.</summary>
public partial class CharAnimator : Component
{
    [NotAuthored] public Animator? animator;
    [NotAuthored] public AnimationType currentAnimationType = AnimationType.Idle;

    [NotBuilt]
    public void SetUp() => NotBuilt.Report();

    [NotBuilt]
    public void RegisterAnimation(AnimationType animationType, AnimationModel model) => NotBuilt.Report();

    /// <param name="level">−1 switches a state on or off, anything else is its number.</param>
    [NotBuilt]
    public void SetAnimation(AnimationType animationType, int level = -1, bool active = true, bool interrupt = false, bool isRandomized = false) =>
        NotBuilt.Report();
}
