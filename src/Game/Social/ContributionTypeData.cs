namespace Game;

/// <summary>One currency in the row of a member.</summary>
public sealed partial class ContributionTypeData : Component
{
    public Slider progressBar = null!;
    public Label progressText = null!;
    public SceneObject completedIcon = null!;
}
