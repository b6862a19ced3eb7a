namespace Game;

/// <summary>Daily and weekly missions and their points.</summary>
[NotBuilt]
public partial class LoyaltyController : Component
{
    /// <summary>A mission of this kind has moved on.</summary>
    public event Action<MissionType>? OnMissionProgress;
}
