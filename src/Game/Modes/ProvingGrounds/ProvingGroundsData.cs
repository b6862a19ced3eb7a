using Newtonsoft.Json;

namespace Game;

/// <summary>Data about the proving grounds, as stored in the save. Whether the heroic mode is selected is stored separately on the device.</summary>
public class ProvingGroundsData
{
    private const string HeroicModeKey = "ProvingGroundsHeroicMode";

    [JsonProperty] private SecureInt highestWaveNormal;
    [JsonProperty] private int lastCheckPointNormal;
    [JsonProperty] private SecureInt highestWaveHeroic;
    [JsonProperty] private int lastCheckPointHeroic;
    public bool provingGroundsPassActive;

    /// <summary>Affixes of the next heroic run, if the player has already seen them. Otherwise null.</summary>
    public List<AffixController.AffixType>? drawnAffixes;

    /// <summary>Highest wave in the selected mode, normal or heroic.</summary>
    [JsonIgnore]
    public SecureInt highestWave
    {
        get => IsHeroicModeActive() ? highestWaveHeroic : highestWaveNormal;
        set
        {
            if (IsHeroicModeActive())
                highestWaveHeroic = value;
            else
                highestWaveNormal = value;
        }
    }

    /// <summary>Last checkpoint in the selected mode, normal or heroic.</summary>
    [JsonIgnore]
    public int lastCheckPoint
    {
        get => IsHeroicModeActive() ? lastCheckPointHeroic : lastCheckPointNormal;
        set
        {
            if (IsHeroicModeActive())
                lastCheckPointHeroic = value;
            else
                lastCheckPointNormal = value;
        }
    }

    public bool IsHeroicModeActive() => Preferences.GetInt(HeroicModeKey) == 1;

    public void SetHeroicMode(bool enable)
    {
        Preferences.SetInt(HeroicModeKey, enable ? 1 : 0);
        Preferences.Flush();
    }
}
