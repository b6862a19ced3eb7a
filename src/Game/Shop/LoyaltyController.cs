namespace Game;

/// <summary>Daily and weekly missions and their points.</summary>
[NotBuilt]
public partial class LoyaltyController : Component
{
}
