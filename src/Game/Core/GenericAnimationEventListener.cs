namespace Game;

/// <summary>Takes the events of clips that nobody needs.</summary>
public sealed class GenericAnimationEventListener : Component
{
    public void OnAnimationEvent(string eventString) { }
}
