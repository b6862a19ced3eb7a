namespace Game;

/// <summary>An event of the calendar.</summary>
[NotBuilt]
public partial class SeasonalEventDefinition : DataAsset
{
    /// <summary>Template of its window.</summary>
    public string uiPanelKey = "";

    /// <summary>Template of its announcement.</summary>
    public string uiPopUpKey = "";

    public string mainMenuButtonIconSpriteKey = "";

    /// <summary>By the number of draws that earns them.</summary>
    public OrderedDictionary<int, SeasonalEventReward> attemptThresholdRewards = [];
}
