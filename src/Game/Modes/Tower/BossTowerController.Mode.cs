using System.Numerics;

namespace Game;

public partial class BossTowerController : IGameMode
{
    public string Title => ST.Text("the_tower_arena");

    public GameMode Kind => GameMode.BossTower;

    public ST.AssetLoadType Assets => ST.AssetLoadType.BossTower;

    public PreparedRun PrepareRun(int selectedLevel) => new("BossTower", [SetUpForLevel(selectedLevel).bossType], ST.Text("tower_tip"));

    public Task LoadTemplates() => LoadBossTowerPrefabs();

    public void UnloadTemplates() => UnloadBossTowerPrefabs();

    public Task<bool> Arrive()
    {
        StartBossTower();
        Hub.ShowArrival();
        return Task.FromResult(true);
    }

    public void OnLeft() => EndBossTower();

    /// <summary>Position in front of the gate until the fight starts, then inside the arena.</summary>
    public Vector3? Checkpoint => currentBossArenaReferences.OrNull() is { } arena
        ? (isFightStarted || isWon ? arena.closeTheEntranceTrigger.Transform : arena.playerStartPoint).Position
        : null;

    public DeathOffer? OfferAfterDeath(PlayerController hero)
    {
        // After a victory, the hero can always revive, because his chests are still in the arena.
        if (isWon)
            return DeathOffer.Plain;
        string name = ST.Text("the_tower");
        int level = GetActiveTowerLevel();
        return revivedOnce
            ? DeathOffer.Lost(name, level, 400)
            : new(DeathOffer.AboutToFail(name, level), 400, DeathOffer.ForGems(hero, BossTowerFeatureSettings.reviveGemCost));
    }

    public bool Revive(PlayerController hero, bool continuesRun)
    {
        if (isWon)
            hero.RevivePlayer(respawnAtCheckPoint: true, enableResImmunity: true, ignoreMusic: true);
        else if (continuesRun)
        {
            PlayLevelMusic();
            hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: true, ignoreMusic: true);
        }
        else
            OnLevelFail(hero.ReviveAfterExit);
        return true;
    }

    public float RelicXp(int? level, bool? isHeroic) =>
        (level ?? GetActiveTowerLevel()) / 20f * 10 + 2.5f * RelicSettings.relicPerBossXp;

    public bool MaySwapLoadouts => !isFightStarted;
}
