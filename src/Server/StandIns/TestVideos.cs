namespace Server;

/// <summary>A mediation service whose only video is the game's own test overlay.</summary>
internal sealed class TestVideos(ITestDialogs dialogs, Faults faults) : IRewardedVideos
{
    private static readonly TimeSpan watchTime = TimeSpan.FromSeconds(3);

    private bool initialized;

    public event Action? Initialized;
    public event Action<string>? InitializationFailed;
    public event Action? Closed;
    public event Action<string>? ShowFailed;
    public event Action<string>? Rewarded;

    public bool IsVideoAvailable => initialized && !faults.Has("videos", "none");

    public void Initialize(string appKey, string playerId)
    {
        if (faults.TextOf("videos", "initialization") is { } text)
        {
            InitializationFailed?.Invoke(text);
            return;
        }
        initialized = true;
        Initialized?.Invoke();
    }

    public void InitializeQualityCompanion(string appKey)
    {
        // There is no advertiser whose quality could be watched.
    }

    public void SetPaused(bool paused)
    {
        // The overlay runs in real time and has nothing to pause.
    }

    public bool IsPlacementCapped(string placement) =>
        faults.TextOf("videos", "capped") is { } capped && (capped.Length == 0 || capped == placement);

    public async Task Show(string placement)
    {
        if (faults.TextOf("videos", "show") is { } text)
        {
            ShowFailed?.Invoke(text);
            return;
        }
        bool watched = await dialogs.ShowVideo(placement, watchTime);
        bool late = faults.Has("videos", "late-reward");
        if (watched && !late && !faults.Has("videos", "no-reward"))
            Rewarded?.Invoke(placement);
        Closed?.Invoke();
        if (watched && late)
            Rewarded?.Invoke(placement);
    }
}
