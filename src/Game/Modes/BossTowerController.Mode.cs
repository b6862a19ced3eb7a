namespace Game;

public partial class BossTowerController : IGameMode
{
    public string Title => ST.Text("the_tower_arena");

    public DeathOffer? OfferAfterDeath(PlayerController hero)
    {
        string name = ST.Text("the_tower");
        int level = GetActiveTowerLevel();
        return revivedOnce
            ? DeathOffer.Lost(name, level, 400)
            : new(DeathOffer.AboutToFail(name, level), 400, DeathOffer.ForGems(hero, BossTowerFeatureSettings.reviveGemCost));
    }

    public bool Revive(PlayerController hero, bool isHere)
    {
        if (isHere)
        {
            PlayLevelMusic();
            hero.RevivePlayer(false, true, true);
        }
        else
            OnLevelFail(hero.RiseAfterExit);
        return true;
    }
}
