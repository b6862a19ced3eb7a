using System.Numerics;

namespace Game;

/// <summary>
/// What a game mode does in its own way. Its controller answers, so that nobody else needs to know the modes;
/// <see cref="GameplayManager.ActiveMode"/> is the one that is played, or none in the open world.
/// </summary>
public interface IGameMode
{
    GameMode Kind { get; }

    /// <summary>As the player reads it.</summary>
    string Title { get; }

    // The way there and back.

    /// <summary>What the change of the scene loads and releases.</summary>
    ST.AssetLoadType Assets { get; }

    Task LoadTemplates() => Task.CompletedTask;

    void UnloadTemplates() { }

    /// <summary>The scene stands: builds the rest and lands the hero. False sends him home.</summary>
    Task<bool> Arrive();

    /// <summary>The world stands again, but the mode is still on: nothing of the run stays.</summary>
    void Left() { }

    /// <summary>The hero is back in the open world.</summary>
    void CameHome() { }

    // What differs in play. The default is the open world's.

    /// <summary>The name is announced on arrival.</summary>
    bool HasBanner => true;

    /// <summary>Its place among the regions, or none.</summary>
    string? RegionId => null;

    /// <summary>Where the hero comes back to life; none leaves it at his last checkpoint of the world.</summary>
    Vector3? Checkpoint => null;

    /// <summary>Goes on after the fight with a boss, and after a revival.</summary>
    string? Music => null;

    /// <summary>Multiplies what hero and mastery learn.</summary>
    int XpFactor => 1;

    /// <summary>That a goblin with treasure comes along with a new enemy.</summary>
    float GoblinChance => 0;

    /// <summary>The hero has found some time for the run.</summary>
    void GainTime() { }

    /// <summary>The player may go before the end.</summary>
    bool MayLeave => false;

    void Leave() { }

    /// <summary>What a dead player is offered; none asks nothing, because the mode itself knows what comes next.</summary>
    DeathOffer? OfferAfterDeath(PlayerController hero) => null;

    /// <summary>Brings the hero back, or ends the run.</summary>
    /// <param name="isHere">The player has paid for going on.</param>
    /// <returns>False: he rises like in the open world.</returns>
    bool Revive(PlayerController hero, bool isHere) => false;
}

/// <summary>The way to a run that has been set up.</summary>
/// <param name="Enemies">Those who can come in it.</param>
/// <param name="Tip">Under the loading screen.</param>
public readonly record struct Trip(string Scene, List<EnemyType> Enemies, string Tip = "");

/// <summary>The words and the way back that a dead player is offered.</summary>
/// <param name="Revive">A second button that lets him go on, or none.</param>
/// <param name="EndsRun">The first button leads out of the mode.</param>
public readonly record struct DeathOffer(string Message, float Height, GenericPopUp.PopUpButton? Revive = null, bool EndsRun = true)
{
    /// <summary>Nothing is lost: he rises again.</summary>
    public static DeathOffer Plain => new(ST.Text("respawn_message") + Advice, 350, EndsRun: false);

    /// <summary>What would have helped, if the player is being reminded of it anyway.</summary>
    private static string Advice =>
        ST.UIManager.heroTabSomethingToEquipNotification.OrNull()?.Object.Active == true ? "<br><br>" + ST.Text("respawn_advice_gear")
        : ST.UIManager.masteryTabUnSpentPointNotification.OrNull()?.Object.Active == true ? "<br><br>" + ST.Text("respawn_advice_talents")
        : "";

    public static DeathOffer Lost(string mode, int level, float height) =>
        new(ST.Text("can_revive_only_once", mode) + "<br><br>" + ST.Text("game_mode_failed", mode, level), height);

    public static string AboutToFail(string mode, int level) => ST.Text("game_mode_about_to_fail", mode, level) + "<br><br>" + ST.Text("you_can_revive");

    /// <summary>The first revive of a run costs a video, if there is one; the price of further ones doubles.</summary>
    public static GenericPopUp.PopUpButton ForVideoOrGems(PlayerController hero, int revives, string placement, long firstPrice)
    {
        if (revives == 0 && ST.AdsManager.IsRewardedAdAvailable(placement))
            return new(ST.Text("revive_here"), ButtonGenericTypes.Positive, hero.ReviveHere, false, true, placement);
        return ForGems(hero, ST.Doubled(firstPrice, Math.Clamp(revives, 1, 100) - 1));
    }

    public static GenericPopUp.PopUpButton ForGems(PlayerController hero, long price) => new(
        ST.Text("revive_here"), ButtonGenericTypes.Positive, hero.ReviveHere, false, false, currencyType: CurrencyType.Gem, currencyAmount: price,
        isCurrencySpender: true, gemSpendConfirmationPopUpDisabled: true);
}
