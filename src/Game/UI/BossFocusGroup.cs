namespace Game;

/// <summary>Caption above the object that the camera focuses on.</summary>
public partial class BossFocusGroup : Component
{
    public WorldLabel text = null!;
}
