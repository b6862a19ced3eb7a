namespace Game;

/// <summary>The stick under the player's thumb.</summary>
[NotBuilt]
public partial class Joystick : Component
{
    /// <summary>The finger has left; others call it to let go of a held stick.</summary>
    [NotBuilt]
    public void OnPointerUp(PointerEvent? e = null) => NotBuilt.Report();
}
