namespace Game;

/// <summary>Caption above the object that the camera focuses on.</summary>
public class BossFocusGroup : Component
{
    public WorldLabel text = null!;
}
