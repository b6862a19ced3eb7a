namespace Game;

/// <summary>Receives animation events and ignores them.</summary>
public sealed class GenericAnimationEventListener : Component
{
    public void OnAnimationEvent(string eventString) { }
}
