namespace Game;

/// <summary>Stands on a model and passes on what its clips tell: to its enemy first, then to whoever listens for a while.</summary>
public partial class AnimationEventListener : Component
{
    /// <summary>None: the one that the model belongs to.</summary>
    public Enemy? enemyComp;

    public event Action<AnimationEvent>? OnAnimationEventTriggered;

    protected override void Created() => enemyComp = enemyComp.OrNull() ?? GetInParents<Enemy>();

    public void OnAnimationEvent(AnimationEvent animationEvent)
    {
        enemyComp.OrNull()?.OnAnimationEvent(animationEvent.Text);
        OnAnimationEventTriggered?.Invoke(animationEvent);
    }
}
