namespace Game;

/// <summary>The tab of masteries and talents.</summary>
[NotBuilt]
public partial class MasteryTab : Component
{
    public enum Views
    {
        None = 0,
        ActiveMastery = 0,
        AllMasteries = 1,
    }

    /// <summary>Where talent points come from.</summary>
    public enum SkillPointGroup
    {
        Level = 0,
        Tome = 1,
        Shrine = 2,
    }

    public Button activeMasteryTab = null!;
    public Button allMasteriesTab = null!;
    public MasteryContainerController activeMasteryDetails = null!;
    public TalentTooltipController tooltip = null!;

    /// <summary>A talent's tooltip has opened.</summary>
    public event Action? OnTalentPopUp;

    public event Action? OnTabChange;

    /// <summary>The first talent, in reading order, that can still take points; none when all are full.</summary>
    [NotBuilt]
    public RectTransform? GetFirstAvailableTalentSlot()
    {
        NotBuilt.Report();
        return null;
    }

    [NotBuilt]
    public void ShowToolTip(bool active, bool ignoreAnimation)
    {
        NotBuilt.Report();
        (active ? OnTalentPopUp : OnTabChange)?.Invoke();
    }
}

/// <summary>Level, experience and gains of a mastery.</summary>
[NotBuilt]
public partial class MasteryContainerController : Component;

/// <summary>What a talent does, and the buttons that change its points.</summary>
[NotBuilt]
public partial class TalentTooltipController : Component
{
    public RectTransform rect = null!;
    public Button upgradeRankButton = null!;
}
