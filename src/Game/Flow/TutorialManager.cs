namespace Game;

/// <summary>Steps that lead a new player's finger.</summary>
public partial class TutorialManager : Component
{
    /// <summary>A sequence is running or fading out.</summary>
    [NotAuthored] public bool tutorialActive;

    protected override void Created() => RootManager.tutorialManager = this;
}
