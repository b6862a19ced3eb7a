namespace Game;

/// <summary>Time left to the daily, weekly and monthly resets.</summary>
[NotBuilt]
public partial class ResetController : Component
{
}
