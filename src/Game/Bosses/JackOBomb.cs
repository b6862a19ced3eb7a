namespace Game;

/// <summary>A pumpkin bomb with a fuse. The boss that throws it decides what happens when it explodes or when the hero touches it.</summary>
public sealed class JackOBomb : Component
{
    public TouchTriggerer touchTriggerer = null!;

    /// <summary>Danger zone on the ground around the bomb, or null.</summary>
    public SceneObject? mark;

    [NotAuthored] public bool touchedByPlayer;

    public Event<JackOBomb> OnTimerFinish = new();

    public void StartTimer(float duration) => this.CallAfter(() => OnTimerFinish.Raise(this), duration);
}
