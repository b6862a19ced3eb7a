namespace Game;

/// <summary>
/// The numbers and switches in which a mode differs from the open world, whose own are the defaults here.
/// One file a mode, named like its <see cref="GameMode"/>; <see cref="GameplayManager.Rules"/> are those that hold now.
/// </summary>
[DataFolder("modes")]
public sealed class ModeRules : DataAsset
{
    private static readonly ModeRules openWorld = new();

    /// <summary>The name of the place is announced on arrival.</summary>
    public bool hasBanner = true;

    /// <summary>The region in which the whole mode lies; none: where the hero stands decides.</summary>
    public string? region;

    /// <summary>Volume of the music, as a share of the player's own setting.</summary>
    public float musicVolume = 1;

    /// <summary>What stands below the hero's bars, so that other things make room.</summary>
    public ModeHeader header;

    /// <summary>The fight waits while the player is in the menu; not where others fight along.</summary>
    public bool waitsForMenu;

    /// <summary>Enemies come for the hero wherever he is.</summary>
    public bool enemiesHunt;

    /// <summary>Even enemies that no spawner has made return to where they appeared.</summary>
    public bool enemiesHaveHome;

    /// <summary>A wounded hero may find health where an enemy falls.</summary>
    public bool dropsHealth = true;

    /// <summary>That a goblin with treasure comes along with a new enemy.</summary>
    public float goblinChance = 0.0002f;

    /// <summary>Multiplies the squared distance from its place at which a boss gives the hero up; null: it never does.</summary>
    public float? bossReach = 1;

    /// <summary>One may see that a boss sleeps until the hero comes.</summary>
    public bool bossWaits;

    public bool hasBossMusic = true;

    /// <summary>For a fallen boss; some modes have one of their own.</summary>
    public bool hasFanfare = true;

    /// <summary>Some bosses leave here what can be found nowhere else.</summary>
    public bool hasRareDrops;

    /// <summary>Enemies, bosses and chests pay. Where they do not, the mode itself does.</summary>
    public bool paysLoot = true;

    public bool paysEventCurrency = true;

    /// <summary>A common chest counts as so many.</summary>
    public int commonChests = 1;

    /// <summary>Damage is counted for the whole run, whatever its floors.</summary>
    public bool countsWholeRun;

    /// <summary>After a blow nothing else hurts the hero for so long.</summary>
    public float graceSeconds = 0.1f;

    public bool rollsAfterJump = true;

    public static ModeRules Of(GameMode mode) => Data.Find<ModeRules>(Enum.GetName(mode)!) ?? openWorld;
}

public enum ModeHeader
{
    None,

    /// <summary>One bar, which makes room for a boss's.</summary>
    Bar,

    /// <summary>It stays while a boss is fought, whose bar stands lower.</summary>
    Tall,
}
