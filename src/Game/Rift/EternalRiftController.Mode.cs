using System.Numerics;

namespace Game;

public partial class EternalRiftController : IGameMode
{
    private bool continuesSession;

    public string Title => ST.Text("eternal_rift");

    public GameMode Kind => GameMode.EternalRift;

    public ST.AssetLoadType Assets => ST.AssetLoadType.EternalRift;

    /// <param name="continueSession">The run that was interrupted goes on, if there is one.</param>
    public Trip TripTo(int selectedLevel, bool heroic, bool continueSession)
    {
        eternalRiftActive = true;
        var session = continueSession ? ST.SaveManager.playerProgressData.eternalRiftData.lastSavedSession : null;
        continuesSession = session is not null;
        if (session is not null)
            SetupForPreviousSession(session);
        else
        {
            activeRiftData = new();
            SetHeroicMode(heroic);
            SetUpForLevel(selectedLevel);
            activeRiftData.environmentSettingIndex = Rng.Index(levelEnvironmentSetting.scenes.Count);
        }
        return new(levelEnvironmentSetting.scenes[activeRiftData!.environmentSettingIndex], GetAllEnemiesForLevel(activeLevel), ST.Text("rift_tip"));
    }

    public Task LoadTemplates() => LoadEternalRiftPrefabs();

    public void UnloadTemplates() => UnloadEternalRiftPrefabs();

    public Task<bool> Arrive()
    {
        Hub.LandAt(Vector3.Zero);
        StartEternalRift(continuesSession, false);
        Hub.ShowArrival();
        return Task.FromResult(true);
    }

    public void Left() => EndEternalRift();

    public bool HasBanner => false;

    public string RegionId => RegionController.RiftRegion;

    public Vector3? Checkpoint => Vector3.Zero;

    public string Music => levelEnvironmentSetting.musicKey;

    public float GoblinChance => GameProgressConfig.EnemySettings.LootGoblin_AppearingChance_EternalRift;

    public bool MayLeave => canExit && !activeRiftEnded;

    public void Leave() => ExitEternalRift(null);

    public void GainTime() => AddToTimer(10);

    public DeathOffer? OfferAfterDeath(PlayerController hero)
    {
        if (activeRiftData is null)
        {
            Log.Error("activeRiftData is NULL in Die() when gameMode is GameMode.EternalRift   2");
            return DeathOffer.Plain;
        }
        bool isHeroic = IsHeroicMode();
        string name = ST.Text(isHeroic ? "heroic_rift" : "eternal_rift"), message = DeathOffer.AboutToFail(name, activeLevel);
        if (isHeroic && reviveCount > 0)
            return DeathOffer.Lost(name, activeLevel, 350);
        return isHeroic
            ? new(message + "<br>" + ST.Text("can_revive_only_once", name), 450, DeathOffer.ForGems(hero, GameProgressConfig.EternalRiftSettings.heroicReviveGemCost))
            : new(message, 400, DeathOffer.ForVideoOrGems(hero, reviveCount, "EternalRiftRevive", GameProgressConfig.EternalRiftSettings.reviveGemCostAfterFree));
    }

    public bool Revive(PlayerController hero, bool isHere)
    {
        if (isHere)
        {
            reviveCount++;
            ST.AudioManager.PlayMusic(Music);
            hero.RevivePlayer(false, true, true);
        }
        else
            ExitEternalRift(hero.RiseAfterExit, true);
        return true;
    }
}
