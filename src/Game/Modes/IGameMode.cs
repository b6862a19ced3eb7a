using System.Numerics;

namespace Game;

/// <summary>
/// What a game mode does in its own way. Its controller answers, so that nobody else needs to know the modes;
/// <see cref="GameplayManager.ActiveMode"/> is the one that is played, or none in the open world.
/// Numbers and switches that never change within a mode are its <see cref="ModeRules"/>.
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

    /// <summary>Where the hero comes back to life, also when he has fallen out of the world; none leaves it at the checkpoints of the world.</summary>
    Vector3? Checkpoint => null;

    /// <summary>Goes on after the fight with a boss, and after a revival.</summary>
    string? Music => null;

    /// <summary>Along them arrows lead; without any they point straight at their goal.</summary>
    WayMap? Ways => null;

    /// <summary>True if it has seen to the grid of the paths itself; else that follows the hero.</summary>
    bool ScansPaths(PathService paths) => false;

    // Enemies and bosses.

    float EnemyDamage(float usual) => usual;

    float EnemyHealth(EnemyGenericType kind, float usual) => usual;

    /// <summary>Exactly this, whatever its level; none leaves it to the formula.</summary>
    float? BossHealth => null;

    /// <summary>Milder attacks.</summary>
    bool IsEasy => false;

    /// <summary>The boss's bar has come, or gone.</summary>
    void BossFight(bool isOn) { }

    /// <summary>What every boss leaves beside his own.</summary>
    (CurrencyType Kind, int Amount)? BossTrophy => null;

    // What the hero wins.

    /// <summary>Multiplies what hero and mastery learn.</summary>
    int XpFactor => 1;

    /// <summary>Asked for each common enemy that has fallen.</summary>
    bool DropsLoot() => true;

    ItemRefinementQuality Refinement(ItemRefinementQuality drawn, float luck) => drawn;

    int BoostGold(int amount) => amount;

    int CrateGold => GameProgressConfig.EternalRiftSettings.crateGoldAmount;

    int CrateDust => 1;

    /// <summary>What one crate in five holds.</summary>
    (PowerUpType Kind, int Amount) DrawPowerUp() => (PowerUpType.None, 0);

    /// <summary>Gold from creatures that are made of gold, or dust from those made of dust.</summary>
    int CreatureGold => ST.GameplayManager.GetWorldLevel() * 10_000;

    /// <inheritdoc cref="CreatureGold"/>
    int CreatureDust => ST.GameplayManager.GetWorldLevel() * 30;

    /// <summary>A relic's, for a boss or a sweep; without a level for the run that is on.</summary>
    float RelicXp(int? level, bool? isHeroic) => 0;

    /// <summary>Quests hear of it. Their enemies live in the worlds.</summary>
    bool Counts(QuestObjectiveType done) => done != QuestObjectiveType.Kill;

    /// <summary>The hero has picked a currency up.</summary>
    void Took(ItemDropController drop) { }

    /// <summary>How many icons fly to the purse. A mode can ask for fewer.</summary>
    int FlyingIcons(int count) => count;

    // The hero.

    bool MaySwapLoadouts => true;

    /// <summary>The hero has found some time for the run.</summary>
    void GainTime() { }

    /// <summary>The player may go before the end.</summary>
    bool MayLeave => false;

    void Leave() { }

    /// <summary>What it costs the player to end the game now; none asks him nothing.</summary>
    string? LostByQuitting => null;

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
/// <param name="Place">On the loading screen, if one scene has many looks.</param>
public readonly record struct Trip(string Scene, List<EnemyType> Enemies, string Tip = "", string? Place = null);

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

    /// <param name="chance">What he can do about it.</param>
    public static string AboutToFail(string mode, int level, string chance = "you_can_revive") =>
        ST.Text("game_mode_about_to_fail", mode, level) + "<br><br>" + ST.Text(chance);

    /// <summary>The first revive of a run costs a video, if there is one; the price of further ones doubles.</summary>
    public static GenericPopUp.PopUpButton ForVideoOrGems(PlayerController hero, int revives, string placement, long firstPrice)
    {
        if (revives == 0 && ST.AdsManager.IsRewardedAdAvailable(placement))
            return new(ST.Text("revive_here"), ButtonGenericTypes.Positive, hero.ReviveHere, shouldTriggerRewarded: true, rewardedPlacementId: placement);
        return ForGems(hero, ST.Doubled(firstPrice, Math.Clamp(revives, 1, 100) - 1));
    }

    public static GenericPopUp.PopUpButton ForGems(PlayerController hero, long price) =>
        GenericPopUp.PopUpButton.ForGems(ST.Text("revive_here"), price, hero.ReviveHere);
}
