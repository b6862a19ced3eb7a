namespace Game;

/// <summary>What a run through labyrinth or rift has brought, and the ways on.</summary>
public partial class LabyrinthEndUiController : Component
{
    private const double FadeSeconds = 0.4;

    public CanvasGroup canvasGroup = null!;
    public Label mainTitle = null!;
    public Label levelTitle = null!;

    /// <summary>Whether the run was a victory, and what it counts for.</summary>
    public Label outcome = null!;
    public RectTransform grid = null!;
    public Button leaveButton = null!;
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

    protected override void Activated() => ST.UIManager.CoverByResult(true);

    protected override void Deactivated() => ST.UIManager.OrNull()?.CoverByResult(false);

    public void SetUpForLabyrinth(int level, Action onLeave)
    {
        riftButtonsGroup.Object.Active = false;
        ShowTitle(ST.Text("labyrinth"), level);
        leaveButton.Click.Add(onLeave);
        leaveButton.Transform.TweenScale(1, 0.5).From(0.25f).Delay(0.25).Ease(Ease.OutBack);
    }

    public void ShowOutcome(string text, bool isVictory) => (outcome.Text, outcome.Color) = (text, isVictory ? CraftingTools.Good : Theme.Current.Color("cream"));

    /// <summary>The panel closes before it tells what was chosen.</summary>
    public void SetUpForRift(bool heroic, int level, int entriesLeft, Action onLeave, Action<int> onLevel)
    {
        const int bossLevels = 10;
        leaveButton.Object.Active = canvasGroup.Interactable = false;
        this.CallAfter(() => canvasGroup.Interactable = true, (float)FadeSeconds);
        riftButtonsGroup.TweenScale(1, 0.5).From(0.25f).Ease(Ease.OutBack);
        ShowTitle(ST.Text(heroic ? "heroic_rift_completed" : "normal_rift_completed"), level);
        leaveRiftButton.Click.Add(() => CloseWith(onLeave));
        SetUp(repeatLevelButton, repeatLevelTitle, level);
        SetUp(nextLevelButton, nextLevelTitle, level + 1);
        SetUp(nextBossLevelButton, nextBossLevelTitle, level / bossLevels * bossLevels + bossLevels);
        entriesLeftText.Text = ST.Text("rift_entries_left", entriesLeft);
        repeatLevelButton.Object.Active = nextLevelButton.Object.Active = nextBossLevelButton.Object.Active = entriesLeftText.Object.Active = entriesLeft > 0;

        void SetUp(Button button, Label title, int next)
        {
            title.Text = ST.Text("level_x", next);
            button.Click.Add(() => CloseWith(() => onLevel(next)));
        }
    }

    private void ShowTitle(string title, int level)
    {
        mainTitle.Text = title;
        levelTitle.Text = ST.Text("level_x", level);
        canvasGroup.TweenAlpha(1, 0.5).From(0);
    }

    private void CloseWith(Action then)
    {
        canvasGroup.Interactable = false;
        canvasGroup.TweenAlpha(0, FadeSeconds);
        ST.AudioManager.PlaySound("ButtonPositive");
        // The panel is gone by then.
        ST.GameplayManager.CallAfter(then, (float)FadeSeconds);
        Object.Destroy(FadeSeconds + 0.01);
    }

    public void ShowCollectedLoot(RecordGroup? collected)
    {
        if (collected is null)
            return;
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
