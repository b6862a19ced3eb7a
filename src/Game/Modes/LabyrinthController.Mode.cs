using System.Numerics;

namespace Game;

public partial class LabyrinthController : IGameMode
{
    public string Title => ST.Text("labyrinth");

    public bool HasBanner => false;

    public string RegionId => RegionController.LabyrinthRegion;

    public Vector3? Checkpoint => playerStartPos;

    public string Music => "LabyrinthTheme";

    public bool MayLeave => canExit;

    public void Leave() => ExitLabyrinth(null, false);

    public DeathOffer? OfferAfterDeath(PlayerController hero) => new(
        DeathOffer.AboutToFail(Title, activeLabyrinthLevel), 400, DeathOffer.ForVideoOrGems(hero, reviveCount, "LabyrinthRevive"));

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
