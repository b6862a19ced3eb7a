namespace Game;

/// <summary>Shows a member's contributions of one currency.</summary>
public sealed class ContributionTypeData : Component
{
    public Slider progressBar = null!;
    public Label progressText = null!;
    public SceneObject completedIcon = null!;
}
