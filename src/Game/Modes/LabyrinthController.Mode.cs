using System.Numerics;

namespace Game;

public partial class LabyrinthController : IGameMode
{
    public string Title => ST.Text("labyrinth");

    public GameMode Kind => GameMode.Labyrinth;

    public ST.AssetLoadType Assets => ST.AssetLoadType.Labyrinth;

    public Trip TripTo(int selectedLevel)
    {
        (labyrinthActive, activeLabyrinthLevel) = (true, selectedLevel);
        SetPlayerState(true);
        return new("LabyrinthMode", GetAllEnemiesForLevel(Environment), ST.Text("labyrinth_tip"));
    }

    public Task LoadTemplates() => LoadLabyrinthPrefabs();

    public void UnloadTemplates() => UnloadLabyrinthPrefabs();

    public async Task<bool> Arrive()
    {
        if (!await StartLabyrinth())
        {
            Log.Error("Labyrinth generation failed.");
            return false;
        }
        Hub.LandAt(playerStartPos + new Vector3(0, 0.5f, 0));
        Hub.ShowArrival();
        return true;
    }

    public void CameHome()
    {
        EndLabyrinth();
        SetPlayerState(false);
    }

    public bool HasBanner => false;

    public string RegionId => RegionController.LabyrinthRegion;

    public Vector3? Checkpoint => playerStartPos;

    public string Music => "LabyrinthTheme";

    public int XpFactor => activeLabyrinthLevel + 1;

    public float GoblinChance => GameProgressConfig.EnemySettings.LootGoblin_AppearingChance_Labyrinth;

    public bool MayLeave => canExit;

    public void Leave() => ExitLabyrinth(null, false);

    public void GainTime()
    {
        const int seconds = 30;
        AddTime(seconds);
        ST.FloatingTextManager.ShowFloatingText(
            Hub.player.Transform.Position, "+" + seconds + ST.Text("time_abbr_second"), 1.5f, 7.5f,
            color: Theme.Current.Color("green"), type: FloatingTextType.Notification);
    }

    public DeathOffer? OfferAfterDeath(PlayerController hero) => new(
        DeathOffer.AboutToFail(Title, activeLabyrinthLevel), 400,
        DeathOffer.ForVideoOrGems(hero, reviveCount, "LabyrinthRevive", GameProgressConfig.LabyrinthSettings.reviveGemCostAfterFree));

    public bool Revive(PlayerController hero, bool isHere)
    {
        if (isHere)
        {
            reviveCount++;
            ST.AudioManager.PlayMusic(Music);
            hero.RevivePlayer(true, true, true);
        }
        else
            ExitLabyrinth(hero.RiseAfterExit, true);
        return true;
    }
}
