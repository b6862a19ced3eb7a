namespace Game;

/// <summary>The stick under the player's thumb.</summary>
[NotBuilt]
public partial class Joystick : Component
{
}
