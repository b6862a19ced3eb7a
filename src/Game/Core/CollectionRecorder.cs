namespace Game;

/// <summary>What the hero has collected during a run.</summary>
public sealed class RecordGroup
{
    public float collectedPlayerXp;
    public float collectedMasteryXp;
    public Dictionary<CurrencyType, int> collectedCurrency = [];
    public Dictionary<ItemRank, int> collectedItems = [];
}

/// <summary>Records what the hero collects during a run, for the results at its end.</summary>
public class CollectionRecorder : Component
{
    private RecordGroup? recordGroup;
    private bool isRecording;
    private bool isPaused;

    public void StartRecording()
    {
        if (isRecording)
        {
            Log.Error("Collect recorder is already recording");
            return;
        }
        recordGroup = new();
        isRecording = true;
        isPaused = false;
        Subscribe();
    }

    /// <summary>Not used by the game.</summary>
    public void PauseRecording()
    {
        if (!isRecording || isPaused)
        {
            Log.Error(isRecording ? "Collect recorder is already paused" : "Collect recorder is not recording");
            return;
        }
        isPaused = true;
        Unsubscribe();
    }

    /// <summary>Not used by the game.</summary>
    public void ResumeRecording()
    {
        if (!isRecording || !isPaused)
        {
            Log.Error(isRecording ? "Collect recorder is not paused" : "Collect recorder is not recording");
            return;
        }
        isPaused = false;
        Subscribe();
    }

    /// <summary>Ends the recording. Returns the record, or null if nothing was being recorded.</summary>
    public RecordGroup? EndRecording()
    {
        if (!isRecording)
            return null;
        isRecording = false;
        Unsubscribe();
        return recordGroup;
    }

    /// <summary>Not used by the game: returns the last finished record. Returns null if there is none, or if a recording is running.</summary>
    public RecordGroup? GetRecord()
    {
        if (!isRecording)
            return recordGroup;
        Log.Error("Collect recorder is still recording");
        return null;
    }

    /// <summary>Counts a currency that the hero got from a power-up. Ordinary loot is counted automatically.</summary>
    public void OnCurrencyLoot(CurrencyType type, int amount)
    {
        if (HasGroup("currency"))
            Add(recordGroup!.collectedCurrency, type, amount);
    }

    private void Subscribe()
    {
        var hub = ST.GameplayManager;
        hub.playerLevelController.OnPlayerGainXp += OnPlayerGainXp;
        ST.MasteryManager.OnMasteryGainXp += OnMasteryGainXp;
        hub.OnItemLoot += OnItemLoot;
        hub.OnCurrencyLoot += OnCurrencyLoot;
    }

    private void Unsubscribe()
    {
        var hub = ST.GameplayManager;
        hub.playerLevelController.OnPlayerGainXp -= OnPlayerGainXp;
        ST.MasteryManager.OnMasteryGainXp -= OnMasteryGainXp;
        hub.OnItemLoot -= OnItemLoot;
        hub.OnCurrencyLoot -= OnCurrencyLoot;
    }

    private void OnPlayerGainXp(float amount)
    {
        if (HasGroup("player xp"))
            recordGroup!.collectedPlayerXp += MathF.Truncate(amount);
    }

    private void OnMasteryGainXp(float amount)
    {
        if (HasGroup("mastery xp"))
            recordGroup!.collectedMasteryXp += MathF.Truncate(amount);
    }

    private void OnItemLoot(ItemDropController drop)
    {
        if (HasGroup("item loot") && drop.dropType == ItemDropType.Item)
            Add(recordGroup!.collectedItems, drop.itemGrade, 1);
    }

    private void OnCurrencyLoot(ItemDropController drop)
    {
        if (HasGroup("item loot") && drop.dropType == ItemDropType.Currency)
            Add(recordGroup!.collectedCurrency, drop.currencyType, drop.currencyAmount);
    }

    private bool HasGroup(string recorded)
    {
        if (recordGroup is null)
            Log.Error($"Trying to record {recorded} without a record group");
        return recordGroup is not null;
    }

    private static void Add<T>(Dictionary<T, int> sums, T key, int amount) where T : notnull =>
        sums[key] = sums.GetValueOrDefault(key) + amount;
}
