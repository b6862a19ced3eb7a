namespace Protocol;

/// <summary>The ad service for rewarded videos, with its companion that monitors ad quality.</summary>
public interface IRewardedVideos
{
    event Action? Initialized;
    event Action<string>? InitializationFailed;
    event Action? Closed;
    event Action<string>? ShowFailed;

    /// <summary>Raised when the player has earned the reward. Argument: the placement.</summary>
    event Action<string>? Rewarded;

    bool IsVideoAvailable { get; }

    void Initialize(string appKey, string playerId);

    void InitializeQualityCompanion(string appKey);

    void SetPaused(bool paused);

    bool IsPlacementCapped(string placement);

    Task Show(string placement);
}
