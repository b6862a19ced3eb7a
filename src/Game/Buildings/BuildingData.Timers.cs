using Newtonsoft.Json;

namespace Game;

// Construction and income go on by the server's clock, also while nobody plays.
public partial class BuildingData
{
    public event Action? OnConstructionStart;
    public event Action? OnConstructionComplete;

    /// <summary>Income has come.</summary>
    public event Action? OnAccumulation;

    public event Action? OnAccumationConsumed;

    [JsonIgnore]
    public WorldBuildingPresentationData presentationData => ST.GameplayManager.buildingsController.GetBuildingPresentation(type);

    /// <summary>One speed-up for each construction, and only while it takes something off.</summary>
    [JsonIgnore]
    public bool CanSkip => isUnderConstruction && skippedSeconds < 1 && ShareToSkip >= 1;

    private static DateTime Now => ZavikTimeManager.ServerTime;

    private TimeSpan Elapsed => Now - new DateTime(constructionStartTime);

    private int ShareToSkip => (int)(BuildingFeatureSettings.MaxSkipPercentage / 100 * GetRemainingTime());

    public void StartConstruction(int durationInSeconds)
    {
        if (isUnderConstruction)
            throw new InvalidOperationException("Construction is already in progress.");
        (skippedSeconds, isUnderConstruction, constructionStartTime, constructionDuration) = (0, true, Now.Ticks, durationInSeconds);
        OnConstructionStart?.Invoke();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        Notify("construction_started_notification", level + 1);
    }

    /// <summary>Once a second: income, and whether the building is finished.</summary>
    public bool CheckConstructionState()
    {
        if (level > 0)
            isDiscovered = true;
        HandleAccumulation();
        if (!isUnderConstruction || skippedSeconds + (long)Elapsed.TotalSeconds < constructionDuration)
            return false;
        var finished = Now - (Elapsed - TimeSpan.FromSeconds(constructionDuration - skippedSeconds));
        CompleteConstruction();
        // A new house has worked since then, though nobody was there to see it.
        if (level == 1)
            lastAccumulationTime = finished;
        return true;
    }

    /// <summary>Seconds.</summary>
    public int GetRemainingTime() =>
        isUnderConstruction ? (int)Math.Max(0, constructionDuration - skippedSeconds - (long)Elapsed.TotalSeconds) : 0;

    /// <summary>The share that is still to be built.</summary>
    public float GetRemainingTimeNormalized() =>
        isUnderConstruction ? (float)Math.Clamp((constructionDuration - Elapsed.TotalSeconds - skippedSeconds) / constructionDuration, 0, 1) : 0;

    /// <summary>Takes off most of what is left. Whoever asks for it has paid.</summary>
    public void SkipConstructionDuration()
    {
        if (!isUnderConstruction || skippedSeconds >= 1)
            return;
        skippedSeconds = ShareToSkip;
        if (constructionDuration - skippedSeconds <= 0)
            CompleteConstruction();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    public void CompleteConstruction()
    {
        (level, isUnderConstruction, skippedSeconds) = (level + 1, false, 0);
        OnConstructionComplete?.Invoke();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        Notify("construction_completed_notification", level);
        ST.GameplayManager.buildingsController.ResetBuildingsStatBonuses();
        ST.GameplayManager.CalculatePlayerPower();
    }

    /// <summary>Adds the income that is due, as much as the store holds.</summary>
    public void HandleAccumulation()
    {
        var now = Now;
        if (level < 1 || lastAccumulationTime == default)
        {
            lastAccumulationTime = now;
            return;
        }
        long due = (long)(now - lastAccumulationTime).TotalSeconds / BuildingFeatureSettings.generationInterval;
        int times = (int)Math.Min(due, BuildingFeatureSettings.maxIntervalRepeatForGeneration - accumulatedTimes);
        if (times < 1)
            return;
        foreach (var (currency, amount) in BuildingFeatureSettings.GetGenerationAmountForLevel(presentationData, level))
            accumulatedIncome[currency] = accumulatedIncome.GetValueOrDefault(currency) + (long)times * amount;
        lastAccumulationTime = now;
        accumulatedTimes += times;
        ST.SaveManager.ForcedRemoteAndLocalSave();
        OnAccumulation?.Invoke();
    }

    /// <summary>Hands over what is stored. The caller pays it out and saves.</summary>
    public OrderedDictionary<CurrencyType, long> GetAndConsumeAccumulatedIncome()
    {
        var income = accumulatedIncome;
        (accumulatedIncome, accumulatedTimes, lastAccumulationTime) = ([], 0, Now);
        OnAccumationConsumed?.Invoke();
        return income;
    }

    private void Notify(string key, int shownLevel) => ST.UIManager.AddNotification(
        ST.GetLocalizedString(LocalizationTable.Buildings, key, ST.ContentManager.GetBuildingName(type), shownLevel), NotificationType.General);
}
