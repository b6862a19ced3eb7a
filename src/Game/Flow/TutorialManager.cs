namespace Game;

/// <summary>Steps that lead a new player's finger.</summary>
public partial class TutorialManager : Component
{
    protected override void Created() => RootManager.tutorialManager = this;
}
