using Newtonsoft.Json;

namespace Game;

/// <summary>What the save keeps of the proving grounds. Which of the two modes is on stands on the device, not in the save.</summary>
public class ProvingGroundsData
{
    private const string HeroicModeKey = "ProvingGroundsHeroicMode";

    [JsonProperty] private SecureInt highestWaveNormal;
    [JsonProperty] private int lastCheckPointNormal;
    [JsonProperty] private SecureInt highestWaveHeroic;
    [JsonProperty] private int lastCheckPointHeroic;
    public bool provingGroundsPassActive;

    /// <summary>Shown before a heroic run that has not begun yet.</summary>
    public List<AffixController.AffixType>? drawnAffixes;

    /// <summary>The highest wave in the chosen mode, normal or heroic.</summary>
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

    /// <summary>The last checkpoint in the chosen mode, normal or heroic.</summary>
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
