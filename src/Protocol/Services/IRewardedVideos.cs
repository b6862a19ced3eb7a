namespace Protocol;

/// <summary>The mediation service of rewarded videos, with its ad-quality companion.</summary>
public interface IRewardedVideos
{
    event Action? Initialized;
    event Action<string>? InitializationFailed;
    event Action? Closed;
    event Action<string>? ShowFailed;

    /// <summary>The reward is earned; with the placement.</summary>
    event Action<string>? Rewarded;

    bool IsVideoAvailable { get; }

    void Initialize(string appKey, string playerId);

    void InitializeQualityCompanion(string appKey);

    void SetPaused(bool paused);

    bool IsPlacementCapped(string placement);

    Task Show(string placement);
}
