using Newtonsoft.Json;

namespace Game;

/// <summary>The player's choices on this device. Whoever needs one reads it from <see cref="SaveManager.options"/> at that moment.</summary>
[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public partial class Options
{
    public bool showPlayerHealthBar;

    /// <summary>The hero's bar below him instead of above.</summary>
    public bool showPlayerHealthBarBelow;

    public float musicVolume = 0.5f;
    public float sfxVolume = 0.5f;
    public bool musicOn = true;
    public bool sfxOn = true;
    public bool hapticOn = true;
    public bool attackRangeCircleOn = true;

    /// <summary>Damage numbers over enemies.</summary>
    public bool floatingDamageTextOn = true;

    public bool cameraShakeOn = true;

    /// <summary>Name tags over dropped currencies.</summary>
    public bool resourceNamesOn;

    /// <summary>0 to 3.</summary>
    public int quality = 1;

    /// <summary>The order in which bag and stash are sorted.</summary>
    public HeroTab.InventoryOrder inventoryOrder;

    /// <summary>A damaged file may hold anything.</summary>
    [JsonIgnore]
    public HeroTab.InventoryOrder KnownOrder => Enum.IsDefined(inventoryOrder) ? inventoryOrder : default;

    public bool combatDetailsOn;

    /// <summary>Gems are spent only after a question.</summary>
    public bool confirmationOnGemSpend = true;

    public bool confirmationOnAugmentation = true;
    public bool confirmationOnRefinement = true;

    /// <summary>30 frames a second instead of 60.</summary>
    public bool lowPowerModeOn;

    /// <summary>Hit flashes on bodies, coloured pulses at the screen's edge.</summary>
    public bool screenFlashesOn = true;

    public bool showMonsterHealthBars = true;

    /// <summary>Other messages than those of the system.</summary>
    public bool showNotificationFeedMessages = true;

    public bool showNotificationFeedMessagesOnRight;

    /// <summary>Warnings when a stat of the hero nears its cap.</summary>
    public bool showStatCapWarnings;

    public bool showItemDetailsOnIcons = true;
    public bool auraTrackersOn;
    public bool hideBuffTrackers;
    public bool hideCooldownTrackers;
    public bool relicVfxOn = true;

    /// <summary>A missing kind counts as on.</summary>
    public OrderedDictionary<NotificationType, bool> enabledNotificationTypes = new()
    {
        [NotificationType.General] = true,
        [NotificationType.System] = true,
        [NotificationType.Currency] = true,
        [NotificationType.ItemLoot] = true,
        [NotificationType.AutoSalvage] = true,
        [NotificationType.Clan] = true,
    };

    /// <summary>What mass salvage takes. A missing rank counts as off.</summary>
    public OrderedDictionary<ItemRank, bool> selectedSalvageRanks = new() { [ItemRank.Basic] = true, [ItemRank.Common] = true };

    /// <summary>Whether looted items are salvaged at once.</summary>
    public bool autoSalvage;

    public bool autoSalvageTreasureChests;
    public bool petsIncludedToSalvage;

    /// <summary>Items with a lower rank roll match.</summary>
    public float salvageRankPowerThreshold = 1.25f;

    /// <summary>Items with a lower refinement match.</summary>
    public int refinementRankThreshold = 1;

    /// <summary>With both thresholds on, passing one is enough.</summary>
    public bool rankPowerThresholdOn;

    public bool refinementThresholdOn;
    public bool quickSwapButtonOnLeft = true;

    /// <summary>Changed by <see cref="helmetOn"/>.</summary>
    public bool isHelmetOn = true;

    /// <summary>The joystick follows a thumb that leaves it.</summary>
    public bool isFloatingJoystick = true;

    public PlayerMapPreferences mapPreferences = new();

    /// <summary>The player has changed something in the options window.</summary>
    public event Action? OnOptionsChanged;

    public event Action? OnMusicVolumeChanged;

    /// <summary>Whether the helmet is hidden now.</summary>
    public event Action<bool>? OnHelmetValueChange;

    [JsonIgnore]
    public bool helmetOn
    {
        get => isHelmetOn;
        set
        {
            isHelmetOn = value;
            OnHelmetValueChange?.Invoke(!value);
        }
    }

    public void RaiseChanged() => OnOptionsChanged?.Invoke();

    public void RaiseMusicVolumeChanged() => OnMusicVolumeChanged?.Invoke();
}

/// <summary>How the maps look.</summary>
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
