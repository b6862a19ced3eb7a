namespace Game;

/// <summary>What a won run has brought, and three ways on.</summary>
public partial class EternalRiftEndPanel : Component
{
    private const double FadeSeconds = 0.4;

    public CanvasGroup canvasGroup = null!;
    public Label mainTitle = null!;
    public Label levelTitle = null!;
    public RectTransform grid = null!;
    public RectTransform riftButtonsGroup = null!;
    public Button leaveRiftButton = null!;
    public Button repeatLevelButton = null!;
    public Button nextLevelButton = null!;
    public Button nextBossLevelButton = null!;
    public Label repeatLevelTitle = null!;
    public Label nextLevelTitle = null!;
    public Label nextBossLevelTitle = null!;
    public Label entriesLeftText = null!;

    /// <summary>A rank, and how many items of it.</summary>
    public SceneObject lootedItemPrefab = null!;

    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    public void Open(int level, bool heroic, RecordGroup? collected)
    {
        const int bossLevels = 10;
        canvasGroup.Interactable = false;
        this.CallAfter(() => canvasGroup.Interactable = true, 0.4f);
        canvasGroup.TweenAlpha(1, 0.5).From(0);
        riftButtonsGroup.TweenScale(1, 0.5).From(0.25f).Ease(Ease.OutBack);
        mainTitle.Text = ST.Text(heroic ? "heroic_rift_completed" : "normal_rift_completed");
        levelTitle.Text = ST.Text("level_x", level);

        int entries = EternalRiftController.EntriesLeft;
        SetUp(leaveRiftButton, null, null);
        SetUp(repeatLevelButton, repeatLevelTitle, level);
        SetUp(nextLevelButton, nextLevelTitle, level + 1);
        SetUp(nextBossLevelButton, nextBossLevelTitle, level / bossLevels * bossLevels + bossLevels);
        entriesLeftText.Text = ST.Text("rift_entries_left", entries);
        repeatLevelButton.Object.Active = nextLevelButton.Object.Active = nextBossLevelButton.Object.Active = entriesLeftText.Object.Active = entries > 0;
        if (collected is not null)
            List(collected);
    }

    private void SetUp(Button button, Label? title, int? level)
    {
        title?.Text = ST.Text("level_x", level!);
        button.Click.Add(() =>
        {
            canvasGroup.Interactable = false;
            canvasGroup.TweenAlpha(0, FadeSeconds);
            ST.AudioManager.PlaySound("ButtonPositive");
            Rift.CallAfter(() => Rift.LeaveResult(level), (float)FadeSeconds);
            Object.Destroy(FadeSeconds + 0.01);
        });
    }

    private void List(RecordGroup collected)
    {
        if (collected.collectedPlayerXp > 0)
            ShopTab.AddSlot(grid).SetData((int)collected.collectedPlayerXp, false);
        if (collected.collectedMasteryXp > 0)
            ShopTab.AddSlot(grid).SetData((int)collected.collectedMasteryXp, true);
        foreach (var (currency, amount) in collected.collectedCurrency)
            ShopTab.AddSlot(grid).SetData(currency, amount);
        foreach (var (rank, count) in collected.collectedItems)
        {
            var line = lootedItemPrefab.Instantiate(grid).GetInChildren<Label>()!;
            line.Text = $"{count}<br>{ST.ContentManager.GetItemRankName(rank)}<br>{ST.Text("item_smart", count)}";
            line.Color = ST.ContentManager.GetItemGradePresentationData(rank).color;
        }
    }
}
