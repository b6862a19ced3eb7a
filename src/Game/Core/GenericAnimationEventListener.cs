namespace Game;

/// <summary>Not used by the game: receives animation events and ignores them.</summary>
public sealed class GenericAnimationEventListener : Component
{
    public void OnAnimationEvent(string eventString) { }
}
