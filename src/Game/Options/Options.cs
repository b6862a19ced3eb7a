using Newtonsoft.Json;

namespace Game;

/// <summary>The player's options on this device. Read them from <see cref="SaveManager.options"/> whenever you need them, instead of storing a copy.</summary>
[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public class Options
{
    public bool showPlayerHealthBar;

    /// <summary>Whether the hero's health bar is below him instead of above him.</summary>
    public bool showPlayerHealthBarBelow;

    public float musicVolume = 0.5f;
    public float sfxVolume = 0.5f;
    public bool musicOn = true;
    public bool sfxOn = true;
    public bool hapticOn = true;
    public bool attackRangeCircleOn = true;

    /// <summary>Whether damage numbers appear above enemies.</summary>
    public bool floatingDamageTextOn = true;

    public bool cameraShakeOn = true;

    /// <summary>Whether dropped currencies have name tags. Beast souls always have one.</summary>
    public bool resourceNamesOn;

    /// <summary>Graphics quality, from 0 (low) to 3 (highest).</summary>
    public int quality = 1;

    /// <summary>Sort order of the bag and the stash.</summary>
    public HeroTab.InventoryOrder inventoryOrder;

    /// <summary>The sort order, or the default if a damaged file contains an unknown value.</summary>
    [JsonIgnore]
    public HeroTab.InventoryOrder KnownOrder => Enum.IsDefined(inventoryOrder) ? inventoryOrder : default;

    public bool combatDetailsOn;

    /// <summary>Whether the player must confirm before gems are spent.</summary>
    public bool confirmationOnGemSpend = true;

    public bool confirmationOnAugmentation = true;
    public bool confirmationOnRefinement = true;

    /// <summary>Whether the game runs at 30 instead of 60 frames per second.</summary>
    public bool lowPowerModeOn;

    /// <summary>Whether actors flash when they are hit, and colored pulses appear at the edges of the screen.</summary>
    public bool screenFlashesOn = true;

    public bool showMonsterHealthBars = true;

    /// <summary>Whether the notification feed shows more than system messages.</summary>
    public bool showNotificationFeedMessages = true;

    public bool showNotificationFeedMessagesOnRight;

    /// <summary>Whether to warn the player when one of the hero's stats is close to its limit.</summary>
    public bool showStatCapWarnings;

    public bool showItemDetailsOnIcons = true;
    public bool auraTrackersOn;
    public bool hideBuffTrackers;
    public bool hideCooldownTrackers;
    public bool relicVfxOn = true;

    /// <summary>Kinds of notifications that are shown. Missing kinds are shown as well.</summary>
    public OrderedDictionary<NotificationType, bool> enabledNotificationTypes = new()
    {
        [NotificationType.General] = true,
        [NotificationType.System] = true,
        [NotificationType.Currency] = true,
        [NotificationType.ItemLoot] = true,
        [NotificationType.AutoSalvage] = true,
        [NotificationType.Clan] = true,
    };

    /// <summary>Ranks that mass salvage includes. Missing ranks are excluded.</summary>
    public OrderedDictionary<ItemRank, bool> selectedSalvageRanks = new() { [ItemRank.Basic] = true, [ItemRank.Common] = true };

    /// <summary>Whether looted items are salvaged immediately.</summary>
    public bool autoSalvage;

    public bool autoSalvageTreasureChests;
    public bool petsIncludedToSalvage;

    /// <summary>Items with a lower rank roll are salvaged, if <see cref="rankPowerThresholdOn"/> is set.</summary>
    public float salvageRankPowerThreshold = 1.25f;

    /// <summary>Items with a lower refinement are salvaged, if <see cref="refinementThresholdOn"/> is set.</summary>
    public int refinementRankThreshold = 1;

    /// <summary>With both thresholds on, items below either of them are salvaged.</summary>
    public bool rankPowerThresholdOn;

    public bool refinementThresholdOn;
    public bool quickSwapButtonOnLeft = true;

    /// <summary>Whether the hero shows his helmet. Change it with <see cref="helmetOn"/>, which raises an event.</summary>
    public bool isHelmetOn = true;

    /// <summary>Whether the joystick follows a pointer that leaves it.</summary>
    public bool isFloatingJoystick = true;

    public PlayerMapPreferences mapPreferences = new();

    /// <summary>Raised when the player has changed options in the options window.</summary>
    public Event OnOptionsChanged = new();

    public Event OnMusicVolumeChanged = new();

    /// <summary>Raised when the option for the helmet has been set. Argument: whether the helmet is hidden.</summary>
    public Event<bool> OnHelmetValueChange = new();

    [JsonIgnore]
    public bool helmetOn
    {
        get => isHelmetOn;
        set
        {
            isHelmetOn = value;
            OnHelmetValueChange.Raise(!value);
        }
    }

    public void RaiseChanged() => OnOptionsChanged.Raise();

    public void RaiseMusicVolumeChanged() => OnMusicVolumeChanged.Raise();
}

/// <summary>The player's settings for the maps.</summary>
[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public class PlayerMapPreferences
{
    public bool showMinimap;
    public float minimapSize = 1;
    public float iconSize = 1;
    public float fontSize = 1;
    public bool showTexts = true;
    public bool showTimersOnly;
    public OrderedDictionary<MapPoiType, bool> disabledMapPois = [];
}
