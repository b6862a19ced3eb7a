using Newtonsoft.Json;

namespace Game;

// Construction and income use server time, so they continue while the game is closed.
public partial class BuildingData
{
    public Event OnConstructionStart = new();
    public Event OnConstructionComplete = new();

    /// <summary>Raised when new income has been added.</summary>
    public Event OnAccumulation = new();

    public Event OnAccumationConsumed = new();

    [JsonIgnore]
    public WorldBuildingPresentationData presentationData => ST.GameplayManager.buildingsController.GetBuildingPresentation(type);

    /// <summary>Whether the construction can be sped up. This is possible once per construction, and only if it saves at least a second.</summary>
    [JsonIgnore]
    public bool CanSkip => isUnderConstruction && skippedSeconds < 1 && SkippableSeconds >= 1;

    private static DateTime Now => ZavikTimeManager.ServerTime;

    private TimeSpan Elapsed => Now - new DateTime(constructionStartTime);

    private int SkippableSeconds => (int)(BuildingFeatureSettings.MaxSkipPercentage / 100 * GetRemainingTime());

    public void StartConstruction(int durationInSeconds)
    {
        if (isUnderConstruction)
            throw new InvalidOperationException("Construction is already in progress.");
        skippedSeconds = 0;
        isUnderConstruction = true;
        constructionStartTime = Now.Ticks;
        constructionDuration = durationInSeconds;
        OnConstructionStart.Raise();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        Notify("construction_started_notification", level + 1);
    }

    /// <summary>Adds the income that is due, and completes the construction if its time is up. Returns whether it has been completed.</summary>
    public bool CheckConstructionState()
    {
        if (level > 0)
            isDiscovered = true;
        HandleAccumulation();
        if (!isUnderConstruction || skippedSeconds + (long)Elapsed.TotalSeconds < constructionDuration)
            return false;
        var finished = Now - (Elapsed - TimeSpan.FromSeconds(constructionDuration - skippedSeconds));
        CompleteConstruction();
        // A new building earns income from the moment it was finished, even if the game was closed at that time.
        if (level == 1)
            lastAccumulationTime = finished;
        return true;
    }

    /// <summary>Returns the seconds until the construction is finished, or 0 if nothing is under construction.</summary>
    public int GetRemainingTime() =>
        isUnderConstruction ? (int)Math.Max(0, constructionDuration - skippedSeconds - (long)Elapsed.TotalSeconds) : 0;

    /// <summary>Returns the remaining fraction (0 to 1) of the construction time, or 0 if nothing is under construction.</summary>
    public float GetRemainingTimeNormalized() =>
        isUnderConstruction ? (float)Math.Clamp((constructionDuration - Elapsed.TotalSeconds - skippedSeconds) / constructionDuration, 0, 1) : 0;

    /// <summary>Skips most of the remaining construction time. Charge the player before calling this.</summary>
    public void SkipConstructionDuration()
    {
        if (!isUnderConstruction || skippedSeconds >= 1)
            return;
        skippedSeconds = SkippableSeconds;
        if (constructionDuration - skippedSeconds <= 0)
            CompleteConstruction();
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    public void CompleteConstruction()
    {
        level += 1;
        isUnderConstruction = false;
        skippedSeconds = 0;
        OnConstructionComplete.Raise();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        Notify("construction_completed_notification", level);
        ST.GameplayManager.buildingsController.ResetBuildingsStatBonuses();
        ST.GameplayManager.CalculatePlayerPower();
    }

    /// <summary>Adds the income that is due, up to the storage limit.</summary>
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
        OnAccumulation.Raise();
    }

    /// <summary>Empties the storage and returns the income that was in it. Give this income to the player and save the game afterward.</summary>
    public OrderedDictionary<CurrencyType, long> GetAndConsumeAccumulatedIncome()
    {
        var income = accumulatedIncome;
        accumulatedIncome = [];
        accumulatedTimes = 0;
        lastAccumulationTime = Now;
        OnAccumationConsumed.Raise();
        return income;
    }

    private void Notify(string key, int shownLevel) => ST.UIManager.AddNotification(
        ST.GetLocalizedString(LocalizationTable.Buildings, key, ST.ContentManager.GetBuildingName(type), shownLevel), NotificationType.General);
}
