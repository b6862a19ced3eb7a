namespace Game;

/// <summary>Forwards a model's animation events to the enemy that it belongs to, and then to other subscribers.</summary>
public class AnimationEventListener : Component
{
    /// <summary>Enemy that receives the events. By default, the one that the model belongs to.</summary>
    public Enemy? enemyComp;

    public Event<AnimationEvent> OnAnimationEventTriggered = new();

    protected override void Created() => enemyComp = enemyComp.OrNull() ?? GetInParents<Enemy>();

    public void OnAnimationEvent(AnimationEvent animationEvent)
    {
        enemyComp.OrNull()?.OnAnimationEvent(animationEvent.Text);
        OnAnimationEventTriggered.Raise(animationEvent);
    }
}
