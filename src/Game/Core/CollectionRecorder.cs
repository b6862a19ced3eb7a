namespace Game;

/// <summary>What the hero collected in a run.</summary>
public sealed class RecordGroup
{
    public float collectedPlayerXp;
    public float collectedMasteryXp;
    public Dictionary<CurrencyType, int> collectedCurrency = [];
    public Dictionary<ItemRank, int> collectedItems = [];
}

/// <summary>Adds up what the hero collects during a run, for the mode's end screen.</summary>
public partial class CollectionRecorder : Component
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
        Listen();
    }

    public void PauseRecording()
    {
        if (!isRecording || isPaused)
        {
            Log.Error(isRecording ? "Collect recorder is already paused" : "Collect recorder is not recording");
            return;
        }
        isPaused = true;
        StopListening();
    }

    public void ResumeRecording()
    {
        if (!isRecording || !isPaused)
        {
            Log.Error(isRecording ? "Collect recorder is not paused" : "Collect recorder is not recording");
            return;
        }
        isPaused = false;
        Listen();
    }

    /// <summary>The finished record; null when nothing was recording.</summary>
    public RecordGroup? EndRecording()
    {
        if (!isRecording)
            return null;
        isRecording = false;
        StopListening();
        return recordGroup;
    }

    /// <summary>The last finished record.</summary>
    public RecordGroup? GetRecord()
    {
        if (!isRecording)
            return recordGroup;
        Log.Error("Collect recorder is still recording");
        return null;
    }

    /// <summary>Counts a currency that no drop on the ground brought.</summary>
    public void OnCurrencyLoot(CurrencyType type, int amount)
    {
        if (HasGroup("currency"))
            Add(recordGroup!.collectedCurrency, type, amount);
    }

    private void Listen()
    {
        var hub = ST.GameplayManager;
        hub.playerLevelController.OnPlayerGainXp += OnPlayerGainXp;
        ST.MasteryManager.OnMasteryGainXp += OnMasteryGainXp;
        hub.OnItemLoot += OnItemLoot;
        hub.OnCurrencyLoot += OnCurrencyLoot;
    }

    private void StopListening()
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
