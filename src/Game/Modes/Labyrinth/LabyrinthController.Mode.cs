using System.Numerics;
using static Game.GameProgressConfig;

namespace Game;

public partial class LabyrinthController : IGameMode
{
    public string Title => ST.Text("labyrinth");

    public GameMode Kind => GameMode.Labyrinth;

    public ST.AssetLoadType Assets => ST.AssetLoadType.Labyrinth;

    public PreparedRun PrepareRun(int selectedLevel)
    {
        labyrinthActive = true;
        activeLabyrinthLevel = selectedLevel;
        SetPlayerState(true);
        return new("LabyrinthMode", GetAllEnemiesForLevel(Environment), ST.Text("labyrinth_tip"), $"Labyrinth{Environment}");
    }

    public Task LoadTemplates() => LoadLabyrinthPrefabs();

    public void UnloadTemplates() => UnloadLabyrinthPrefabs();

    private Vector3 LandingPosition => playerStartPos + new Vector3(0, 0.5f, 0);

    public async Task<bool> Arrive()
    {
        if (!await StartLabyrinth())
        {
            Log.Error("Labyrinth generation failed.");
            return false;
        }
        Hub.LandAt(LandingPosition);
        Hub.ShowArrival();
        return true;
    }

    public void OnReturned() => EndLabyrinth();

    public Vector3? Checkpoint => playerStartPos;

    public string Music => "LabyrinthTheme";

    public int XpFactor => activeLabyrinthLevel + 1;

    /// <summary>In the last seconds of a run, the player can only leave if the boss is defeated.</summary>
    public bool MayLeave => canExit || labyrinthStarted && !activeLabyrinthEnded && bossKilled > 0;

    public void Leave() => ExitLabyrinth(exitedCallback: null, exitingBecauseOfFailedLevel: false);

    public string? LostByQuitting => !labyrinthStarted || activeLabyrinthEnded || bossKilled > 0 ? null
        : ST.Text(ST.SaveManager.playerProgressData.labyrinthData.boosts.Count > 0 ? "labyrinth_quit_early" : "labyrinth_quit");

    public void GainTime()
    {
        const int addedSeconds = 30;
        AddTime(addedSeconds);
        ST.FloatingTextManager.ShowFloatingText(
            Hub.player.Transform.Position, "+" + addedSeconds + ST.Text("time_abbr_second"), 1.5f, 7.5f,
            color: Theme.Current.Color("green"), type: FloatingTextType.Notification);
    }

    public DeathOffer? OfferAfterDeath(PlayerController hero)
    {
        string chance = bossCheckpointSet ? "labyrinth_revive_fires" : "labyrinth_revive_start";
        return new(
            bossKilled > 0 ? ST.Text("labyrinth_won") + "<br><br>" + ST.Text(chance) : DeathOffer.AboutToFail(Title, activeLabyrinthLevel, chance), 400,
            DeathOffer.ForVideoOrGems(hero, reviveCount, "LabyrinthRevive", LabyrinthSettings.reviveGemCostAfterFree));
    }

    public bool Revive(PlayerController hero, bool continuesRun)
    {
        if (continuesRun)
        {
            reviveCount++;
            ST.AudioManager.PlayMusic(Music);
            hero.RevivePlayer(respawnAtCheckPoint: true, enableResImmunity: true, ignoreMusic: true);
            // Show the arrow again, which disappeared when the hero saw the boss.
            if (isBossRevealed && bossKilled == 0)
                RevealBoss();
        }
        else
            ExitLabyrinth(hero.ReviveAfterExit, exitingBecauseOfFailedLevel: true);
        return true;
    }

    public RouteMap? Ways => activeLabyrinth?.ways;

    /// <summary>The grid is scanned only once, when the level is created.</summary>
    public bool ScansPaths(PathService paths) => true;

    public float? BossHealth => LabyrinthSettings.GetLabyrinthLevelBossHp(activeLabyrinthLevel - 1);

    public (CurrencyType Kind, int Amount)? BossTrophy => activeLabyrinthLevel < 1 ? null : (Definition.specificCatalyst, Definition.specificCatalystAmount);

    public int CrateGold => activeLabyrinthLevel * 20_000;

    public (PowerUpType Kind, int Amount) DrawPowerUp() => Rng.Value <= 0.5f ? (PowerUpType.Time, 1) : (PowerUpType.GainGold, CrateGold);

    public int CreatureGold => activeLabyrinthLevel * 20_000;

    public int CreatureDust => activeLabyrinthLevel * 18;

    public float RelicXp(int? level, bool? isHeroic) => 2 * (level ?? activeLabyrinthLevel) + 1.5f * RelicSettings.relicPerBossXp;

    public void OnPickedUp(ItemDropController drop) => Hub.OnLabyrinthCurrencyRewardLoot.Raise(drop);
}
