namespace Game;

/// <summary>A puzzle with a lock that a secret key opens. A chest appears when the hero solves it. Derived classes contain the puzzle itself.</summary>
public class WorldPuzzleController : ProximityRing
{
    private const float UnlockSeconds = 2;
    private static readonly Color locked = new(1, 0.2f, 0.2f), unlocked = new(0, 0.7f, 1), completed = new(0.4f, 1, 0);

    public OrderedDictionary<CurrencyType, int> rewards = [];

    /// <summary>Identifies the puzzle in the save. Never change it.</summary>
    public string puzzleId = "";
    public string requiredKeyUniqueId = "";

    /// <summary>The light on the lock. Its color shows the state of the puzzle.</summary>
    public MeshRenderer puzzleLockPlatform = null!;
    public ParticleSystem? win;

    /// <summary>Where the chest appears.</summary>
    public Transform treasureSpawnPoint = null!;

    [NotAuthored] public PuzzleState puzzleState;
    [NotAuthored] public Material? instancedMaterial;

    private static PlayerWorldData Saved => ST.SaveManager.playerWorldData;

    protected override void Created()
    {
        if (puzzleId.Length == 0)
            Log.Error("Puzzle ID is not set for " + Object.Name);
        else if (requiredKeyUniqueId.Length == 0)
            Log.Error("Required Key Unique ID is not set for " + Object.Name);
        else
            instancedMaterial = puzzleLockPlatform.OwnMaterial();
    }

    protected override void FirstFrame() =>
        this.WhenHeroIsHere(HeroSpawnOrder.World, () => SetState(Saved.worldPuzzleStates.GetValueOrDefault(puzzleId, PuzzleState.Locked), triggerSave: false));

    /// <param name="triggerSave">Whether the hero has changed the state. Otherwise the state from the save is restored without effects.</param>
    public void SetState(PuzzleState newState, bool triggerSave)
    {
        if (newState == puzzleState)
            return;
        puzzleState = newState;
        Saved.worldPuzzleStates[puzzleId] = newState;
        if (triggerSave)
        {
            if (newState == PuzzleState.Completed)
            {
                var hub = ST.GameplayManager;
                hub.SummonTreasureChestOnGround(
                    treasureSpawnPoint.Position, isEpic: true, treasureSpawnPoint.Rotation, static () => ST.SaveManager.ForcedRemoteAndLocalSave(),
                    lootDropDisabled: true, content: hub.Owe("rune_puzzle", DropRewards));
                win.OrNull()?.Play();
                ST.AudioManager.PlaySound("PuzzleComplete");
            }
            else if (newState == PuzzleState.Unlocked)
            {
                ST.AudioManager.PlaySound("PuzzleUnlocked");
                AnimateParts();
            }
            ST.SaveManager.ForcedRemoteAndLocalSave();
        }
        Log.Info($"Puzzle state changed: {puzzleId} to {newState}");
        Recolor();
        OnStateChange();
    }

    protected virtual void OnStateChange() { }

    /// <summary>Called when the hero has opened the lock.</summary>
    protected virtual void AnimateParts() { }

    private void Recolor()
    {
        if (instancedMaterial is not { } material || puzzleState == PuzzleState.Initializing)
            return;
        var color = puzzleState switch { PuzzleState.Locked => locked, PuzzleState.Unlocked => unlocked, _ => completed };
        Tweens.Stop(material);
        Tweens.To(material, () => material.BaseColor, c => material.BaseColor = c, color, 0.5).Link(this);
        Tweens.To(material, () => material.Emission, c => material.Emission = c, new Color(color.R * 1.5f, color.G * 1.5f, color.B * 1.5f, 1.5f), 0.5)
            .Link(this);
    }

    protected override bool CanBeUsed()
    {
        if (puzzleState != PuzzleState.Locked)
            return false;
        if (Saved.collectedSecretKeys.ContainsKey(requiredKeyUniqueId))
            return true;
        ST.GameplayManager.player.NotificationWithDelay(ST.GetLocalizedString(LocalizationTable.Tutorial, "you_dont_have_the_required_key"));
        PointToKey();
        return false;
    }

    /// <summary>Shows an arrow to the key, because the hero may have missed it.</summary>
    private void PointToKey()
    {
        if (Scene.FindAll<WorldPickUpObjectController>().Find(key => key.uniqueID == requiredKeyUniqueId) is { } key)
            ST.GameplayManager.pointerController.AddPointer(key.Transform);
    }

    protected override void Begin() => Fill(UnlockSeconds, () => SetState(PuzzleState.Unlocked, triggerSave: true));

    private void DropRewards()
    {
        foreach (var (currency, amount) in rewards)
            ST.GameplayManager.Drop(currency, amount, treasureSpawnPoint.Position);
    }
}
