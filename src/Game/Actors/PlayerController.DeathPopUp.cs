namespace Game;

// What a dead player is offered in each game mode.
public partial class PlayerController
{
    private const int FirstRevivePrice = 300;
    private const int HeroicRevivePrice = 1250;
    private const int TowerRevivePrice = 2000;

    private readonly record struct Verdict(string Message, float Height, GenericPopUp.PopUpButton? Offer);

    private void ShowDeathPopUp()
    {
        var hub = ST.GameplayManager;
        if (hub.gameMode is GameMode.ClanRaid or GameMode.ProvingGrounds)
            return;
        Verdict? inMode = hub.gameMode switch
        {
            GameMode.EternalRift => JudgeRift(hub.eternalRiftController),
            GameMode.Labyrinth => JudgeLabyrinth(hub.labyrinthController),
            GameMode.BossTower => JudgeTower(hub.bossTowerController),
            _ => null,
        };
        var (message, height, offer) = inMode ?? new(ST.Text("respawn_message"), 350, null);
        List<GenericPopUp.PopUpButton> buttons =
        [
            new(ST.Text(inMode is null ? "revive" : "exit"), inMode is null ? ButtonGenericTypes.Positive : ButtonGenericTypes.Negative,
                () => Revive(true, true, false, false, false), false, false),
        ];
        if (offer is { } here)
            buttons.Add(here);
        ST.UIManager.ShowGenericPopUp(ST.Text("you_died"), message, buttons, height, hideCloseButtons: true);
    }

    private Verdict? JudgeRift(EternalRiftController rift)
    {
        if (rift.activeRiftData is null)
        {
            Log.Error("activeRiftData is NULL in Die() when gameMode is GameMode.EternalRift   2");
            return null;
        }
        bool isHeroic = rift.IsHeroicMode();
        string name = ST.Text(isHeroic ? "heroic_rift" : "eternal_rift");
        int revives = rift.reviveCount;
        if (isHeroic && revives > 0)
            return Lost(name, rift.activeLevel, 350);
        Action revive = () => Revive(true, true, true, false, false);
        var offer = isHeroic ? ForGems(revive, HeroicRevivePrice) : ForVideoOrGems(revive, revives, "EternalRiftRevive");
        return isHeroic
            ? new(AboutToFail(name, rift.activeLevel) + "<br>" + ST.Text("can_revive_only_once", name), 450, offer)
            : new(AboutToFail(name, rift.activeLevel), 400, offer);
    }

    private Verdict JudgeLabyrinth(LabyrinthController labyrinth) => new(
        AboutToFail(ST.Text("labyrinth"), labyrinth.activeLabyrinthLevel), 400,
        ForVideoOrGems(() => Revive(true, true, false, true, false), labyrinth.reviveCount, "LabyrinthRevive"));

    private Verdict JudgeTower(BossTowerController tower)
    {
        string name = ST.Text("the_tower");
        int level = (tower.currentLevelSetup?.level ?? 0) + 1;
        return tower.revivedOnce
            ? Lost(name, level, 400)
            : new(AboutToFail(name, level), 400, ForGems(() => Revive(true, true, false, false, true), TowerRevivePrice));
    }

    private static Verdict Lost(string mode, int level, float height) =>
        new(ST.Text("can_revive_only_once", mode) + "<br><br>" + ST.Text("game_mode_failed", mode, level), height, null);

    private static string AboutToFail(string mode, int level) => ST.Text("game_mode_about_to_fail", mode, level) + "<br><br>" + ST.Text("you_can_revive");

    /// <summary>The first revive of a run costs a video, if there is one; the price of further ones doubles.</summary>
    private static GenericPopUp.PopUpButton ForVideoOrGems(Action revive, int revives, string placement)
    {
        if (revives == 0 && ST.AdsManager.IsRewardedAdAvailable(placement))
            return new(ST.Text("revive_here"), ButtonGenericTypes.Positive, revive, false, true, placement);
        int doublings = Math.Clamp(revives, 1, 100) - 1;
        return ForGems(revive, doublings > 54 ? long.MaxValue : (long)FirstRevivePrice << doublings);
    }

    private static GenericPopUp.PopUpButton ForGems(Action revive, long price) => new(
        ST.Text("revive_here"), ButtonGenericTypes.Positive, revive, false, false, currencyType: CurrencyType.Gem, currencyAmount: price,
        isCurrencySpender: true, gemSpendConfirmationPopUpDisabled: true);
}
