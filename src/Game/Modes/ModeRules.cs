namespace Game;

/// <summary>
/// Constants that differ between game modes. The defaults are those of the open world. Each game mode has a file named after its <see cref="GameMode"/>, and
/// <see cref="GameplayManager.Rules"/> returns the current one.
/// </summary>
[DataFolder("modes")]
public sealed class ModeRules : DataAsset
{
    private static readonly ModeRules openWorld = new();

    /// <summary>Whether a banner shows the name of the game mode on arrival.</summary>
    public bool hasBanner = true;

    /// <summary>Region in which the whole game mode takes place. If null, the region depends on the hero's position.</summary>
    public string? region;

    /// <summary>Factor for the volume of the music, in addition to the player's setting.</summary>
    public float musicVolume = 1;

    /// <summary>Size of the game mode's header. Other elements make room for it.</summary>
    public ModeHeader header;

    /// <summary>Whether the game is paused while the menu or one of its pages is open. Must be false if the hero fights together with other players.</summary>
    public bool waitsForMenu;

    /// <summary>Whether enemies attack the hero wherever he is.</summary>
    public bool enemiesHunt;

    /// <summary>Whether all enemies return to where they appeared. Otherwise only those of a spawner do.</summary>
    public bool enemiesHaveHome;

    /// <summary>Whether defeated enemies can drop health globes for a wounded hero.</summary>
    public bool dropsHealth = true;

    /// <summary>Probability (0 to 1) that a loot goblin appears next to a new enemy.</summary>
    public float goblinChance = 0.0002f;

    /// <summary>Factor for the squared distance at which a boss gives up. If null, he never does.</summary>
    public float? bossReach = 1;

    /// <summary>Whether a sign above a sleeping boss says that he is asleep.</summary>
    public bool bossWaits;

    public bool hasBossMusic = true;

    /// <summary>Whether the fanfare for a defeated boss is played. Some game modes have their own.</summary>
    public bool hasFanfare = true;

    /// <summary>Whether Wargoth can drop additional rare currencies.</summary>
    public bool hasRareDrops;

    /// <summary>Whether enemies, bosses and chests give experience and loot. Otherwise the game mode itself rewards the player.</summary>
    public bool paysLoot = true;

    public bool paysEventCurrency = true;

    /// <summary>Number of rewards that a common chest contains.</summary>
    public int commonChests = 1;

    /// <summary>Whether the damage details cover the whole run. Otherwise they start again whenever the hero is teleported.</summary>
    public bool countsWholeRun;

    /// <summary>How long the hero can't be hurt again after a hit, in seconds.</summary>
    public float graceSeconds = 0.1f;

    public bool rollsAfterJump = true;

    public static ModeRules Of(GameMode mode) => Data.Find<ModeRules>(Enum.GetName(mode)!) ?? openWorld;
}

public enum ModeHeader
{
    None,

    /// <summary>A single bar. It moves aside for the health bar of a boss.</summary>
    Bar,

    /// <summary>Several lines. They stay during boss fights, so the boss's health bar is lower.</summary>
    Tall,
}
