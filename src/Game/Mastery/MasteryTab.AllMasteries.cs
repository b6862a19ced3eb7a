using System.Numerics;

namespace Game;

// The overview of all masteries.
public sealed partial class MasteryTab
{
    public StatLineController statlinePrefab = null!;
    public Label totalMasteryLevel = null!;
    public Label totalMasteryLevelProgress = null!;
    public Label totalMasteryBonus = null!;
    public Label totalMasteryHeroPower = null!;
    public Button detailedBonusStats = null!;
    public Button closeTotalBonus = null!;
    public Slider totalMasteryProgress = null!;
    public RectTransform totalBonusWindow = null!;
    public RectTransform totalBonusWindowStatsContainer = null!;
    public CanvasGroup allMasteriesTabView = null!;
    public MasteryCard masteryCardPrefab = null!;
    public RectTransform masteryCardsContainer = null!;
    public readonly Dictionary<WeaponMasteryType, MasteryCard> masteryCards = [];

    private void CreateCards()
    {
        masteryCardsContainer.Object.DestroyChildren();
        masteryCards.Clear();
        foreach (var type in Enum.GetValues<WeaponMasteryType>())
        {
            masteryCards[type] = masteryCardPrefab.Instantiate(masteryCardsContainer);
            masteryCards[type].SetUpFor(type);
        }
    }

    public void UpdateAllMasteries()
    {
        foreach (var (type, card) in masteryCards)
            card.SetUpFor(type);
        int total = Masteries.GetTotalMasteryLevel(), max = Masteries.GetMaxTotalMasteryLevel();
        totalMasteryLevel.Text = total.ToString();
        totalMasteryLevelProgress.Text = $"{total} / {max}";
        totalMasteryProgress.Max = max;
        totalMasteryProgress.Value = total;
        totalMasteryBonus.Text = string.Concat(
            Masteries.GetTotalMasteryLevelBonusWithoutMasterySpecific()
                .Select(bonus => "  " + ContentDatabase.GetFormattedStatBonusText(bonus.Key, bonus.Value, includeIcon: false, justValue: false)));
        totalMasteryHeroPower.Text = ST.HeroPowerText(Masteries.GetTotalMasteryPowerContribution());
    }

    /// <summary>Opens the list of all bonuses from mastery levels, or closes it if it is open.</summary>
    public void ShowDetailedStats()
    {
        bool opens = !totalBonusWindow.Object.Active;
        ShowTotalBonusWindow(opens);
        if (!opens)
            return;
        totalBonusWindow.TweenScale(1, 0.3).From(new Vector3(1.025f));
        totalBonusWindowStatsContainer.Object.DestroyChildren();
        foreach (var (stat, amount) in Masteries.GetTotalMasteryBonus())
        {
            var line = statlinePrefab.Instantiate(totalBonusWindowStatsContainer);
            line.mainLine.Text = ContentDatabase.GetFormattedStatBonusText(stat, amount, includeIcon: true, justValue: false);
            line.rollLine?.Object.Active = false;
        }
    }

    private void ShowTotalBonusWindow(bool isOpen)
    {
        totalBonusWindow.Object.Active = isOpen;
        totalMasteryBonus.Object.Active = !isOpen;
    }
}
