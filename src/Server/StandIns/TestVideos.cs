namespace Server;

/// <summary>Simulates the service for rewarded videos. Instead of a video, it shows a test window of the game.</summary>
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
        // There are no ads whose quality could be monitored.
    }

    public void SetPaused(bool paused)
    {
        // The test window runs in real time and can't be paused.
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
