namespace Game;

/// <summary>Forwards the animation events of a model to its enemy, then to temporary listeners.</summary>
public partial class AnimationEventListener : Component
{
    /// <summary>By default the enemy that the model belongs to.</summary>
    public Enemy? enemyComp;

    public event Action<AnimationEvent>? OnAnimationEventTriggered;

    protected override void Created() => enemyComp = enemyComp.OrNull() ?? GetInParents<Enemy>();

    public void OnAnimationEvent(AnimationEvent animationEvent)
    {
        enemyComp.OrNull()?.OnAnimationEvent(animationEvent.Text);
        OnAnimationEventTriggered?.Invoke(animationEvent);
    }
}
