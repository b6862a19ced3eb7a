namespace Game;

/// <summary>The caption over what a cinematic shows.</summary>
public partial class BossFocusGroup : Component
{
    public WorldLabel text = null!;
}
