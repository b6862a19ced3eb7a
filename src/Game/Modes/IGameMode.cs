using System.Numerics;

namespace Game;

/// <summary>
/// Behavior that differs between game modes. Each game mode's controller implements it, so that other code doesn't need to know the game modes.
/// <see cref="GameplayManager.ActiveMode"/> is the current one, or null in the open world. Constant values are in <see cref="ModeRules"/>.
/// </summary>
public interface IGameMode
{
    GameMode Kind { get; }

    /// <summary>Name of the game mode for the player.</summary>
    string Title { get; }

    /// <summary>Assets that are loaded when the hero enters and unloaded when he leaves.</summary>
    ST.AssetLoadType Assets { get; }

    Task LoadTemplates() => Task.CompletedTask;

    void UnloadTemplates() { }

    /// <summary>
    /// Called when the scene has loaded. Creates everything else, and moves the hero into the scene. If it returns false, he is taken back to the open world.
    /// </summary>
    Task<bool> Arrive();

    /// <summary>Called when the open world has loaded, but is not the current mode yet. Cleans up after the run.</summary>
    void OnLeft() { }

    /// <summary>Called when the open world is the current mode again.</summary>
    void OnReturned() { }

    /// <summary>
    /// Position at which the hero is revived if he doesn't get up where he died, and at which he continues after falling out of the world. If null, he is
    /// revived at his last checkpoint in the open world.
    /// </summary>
    Vector3? Checkpoint => null;

    /// <summary>Music that starts again after a boss fight, or null.</summary>
    string? Music => null;

    /// <summary>Paths along which arrows lead the player. If null, arrows point straight at their target.</summary>
    RouteMap? Ways => null;

    /// <summary>
    /// Returns true if the game mode scans the path grid itself. Otherwise the grid is scanned whenever the hero has moved a certain distance.
    /// </summary>
    bool ScansPaths(PathService paths) => false;

    float EnemyDamage(float usual) => usual;

    float EnemyHealth(EnemyGenericType kind, float usual) => usual;

    /// <summary>Health of bosses, regardless of their level. If null, it is calculated from the level.</summary>
    float? BossHealth => null;

    /// <summary>Whether boss fights are easier than normal.</summary>
    bool IsEasy => false;

    /// <summary>Called when a boss fight has started or ended.</summary>
    void BossFight(bool isOn) { }

    /// <summary>Currency that every boss drops in addition to his own loot, or null.</summary>
    (CurrencyType Kind, int Amount)? BossTrophy => null;

    /// <summary>Factor for the experience that the hero and his masteries gain.</summary>
    int XpFactor => 1;

    /// <summary>Returns whether a normal enemy drops loot. Called once for each one that is defeated.</summary>
    bool DropsLoot() => true;

    ItemRefinementQuality Refinement(ItemRefinementQuality drawn, float luck) => drawn;

    int BoostGold(int amount) => amount;

    int CrateGold => GameProgressConfig.EternalRiftSettings.crateGoldAmount;

    int CrateDust => 1;

    /// <summary>Returns the contents of about one crate in five. The others contain the same in every game mode.</summary>
    (PowerUpType Kind, int Amount) DrawPowerUp() => (PowerUpType.None, 0);

    /// <summary>Base amount of gold that creatures made of gold drop. Larger creatures drop more.</summary>
    int CreatureGold => ST.GameplayManager.GetWorldLevel() * 10_000;

    /// <summary>Base amount of forging dust that creatures made of dust drop. Larger creatures drop more.</summary>
    int CreatureDust => ST.GameplayManager.GetWorldLevel() * 30;

    /// <summary>Returns the experience that a relic gains for a boss or a sweep.</summary>
    /// <param name="level">Level of the game mode, or null for the current run.</param>
    /// <param name="isHeroic">Whether the run is heroic, or null for the current run.</param>
    float RelicXp(int? level, bool? isHeroic) => 0;

    /// <summary>Returns whether objectives of a type make progress during a run.</summary>
    bool CountsForQuests(QuestObjectiveType type) => QuestManager.objectiveDefinitions[type].CountsInModes;

    /// <summary>Called when the hero has picked up a currency.</summary>
    void OnPickedUp(ItemDropController drop) { }

    /// <summary>Returns how many icons fly to the currency counter. A game mode can reduce the number.</summary>
    int FlyingIcons(int count) => count;

    bool MaySwapLoadouts => true;

    /// <summary>Called when the hero has picked up additional time.</summary>
    void GainTime() { }

    /// <summary>Whether the player can leave before the end of the run.</summary>
    bool MayLeave => false;

    void Leave() { }

    /// <summary>Warning that tells the player what is lost by closing the game now, or null if nothing is.</summary>
    string? LostByQuitting => null;

    /// <summary>Returns the text and buttons that the player sees after the hero's death, or null if the game mode ends the run itself.</summary>
    DeathOffer? OfferAfterDeath(PlayerController hero) => null;

    /// <summary>Revives the hero, or ends the run.</summary>
    /// <param name="continuesRun">Whether the player has chosen to continue the run.</param>
    /// <returns>False if the hero must be revived in the same way as in the open world.</returns>
    bool Revive(PlayerController hero, bool continuesRun) => false;
}

/// <summary>Describes a run that has been prepared, for the loading screen.</summary>
/// <param name="Enemies">Enemies that can appear in the run.</param>
/// <param name="Tip">Tip on the loading screen.</param>
/// <param name="Place">Place shown on the loading screen, if it isn't clear from the scene.</param>
public readonly record struct PreparedRun(string Scene, List<EnemyType> Enemies, string Tip = "", string? Place = null);

/// <summary>Text and buttons of the pop-up after the hero's death.</summary>
/// <param name="Revive">A second button that lets the hero continue, or null.</param>
/// <param name="EndsRun">Whether the first button ends the run. Otherwise it revives the hero.</param>
public readonly record struct DeathOffer(string Message, float Height, GenericPopUp.PopUpButton? Revive = null, bool EndsRun = true)
{
    /// <summary>Offers to revive the hero without any loss.</summary>
    public static DeathOffer Plain => new(ST.Text("respawn_message"), 350, EndsRun: false);

    /// <summary>
    /// Suggests better equipment or unspent talent points. Otherwise empty. Looks into the bag, because the menu's reminder of equipment stops at level 50.
    /// </summary>
    public static string Advice =>
        ST.GameplayManager.player.inventory.HasBetterItem ? "<br><br>" + ST.Text("respawn_advice_gear")
        : ST.GameplayManager.player.inventory.HasBetterCache ? "<br><br>" + ST.Text("respawn_advice_cache")
        : ST.UIManager.masteryTabUnSpentPointNotification.OrNull()?.Object.Active == true ? "<br><br>" + ST.Text("respawn_advice_talents")
        : "";

    public static DeathOffer Lost(string mode, int level, float height) =>
        new(ST.Text("can_revive_only_once", mode) + "<br><br>" + ST.Text("game_mode_failed", mode, level), height);

    /// <param name="chance">Key of the text that says how the player can save the run.</param>
    public static string AboutToFail(string mode, int level, string chance = "you_can_revive") =>
        ST.Text("game_mode_about_to_fail", mode, level) + "<br><br>" + ST.Text(chance);

    /// <summary>
    /// Creates the button that revives the hero. Only the first revival of a run can cost a video ad. The price in gems doubles from the third one on.
    /// </summary>
    public static GenericPopUp.PopUpButton ForVideoOrGems(PlayerController hero, int revives, string placement, long firstPrice)
    {
        if (revives == 0 && ST.AdsManager.IsRewardedAdAvailable(placement))
            return new(ST.Text("revive_here"), ButtonGenericTypes.Positive, hero.ReviveHere, shouldTriggerRewarded: true, rewardedPlacementId: placement);
        return ForGems(hero, ST.Doubled(firstPrice, Math.Clamp(revives, 1, 100) - 1));
    }

    public static GenericPopUp.PopUpButton ForGems(PlayerController hero, long price) =>
        GenericPopUp.PopUpButton.ForGems(ST.Text("revive_here"), price, hero.ReviveHere);
}
