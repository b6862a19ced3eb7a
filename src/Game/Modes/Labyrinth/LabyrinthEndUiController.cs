namespace Game;

/// <summary>Shows what the hero has won in the labyrinth or the Eternal Rift, and lets the player leave or continue.</summary>
public class LabyrinthEndUiController : ResultWindow
{
    private const float FadeSeconds = 0.4f;

    public CanvasGroup canvasGroup = null!;
    public Label mainTitle = null!;
    public Label levelTitle = null!;

    /// <summary>Says whether the run was won. In the labyrinth, also how many victories unlock the next level.</summary>
    public Label outcome = null!;
    public RectTransform trophy = null!;
    public UiSparks trophySparks = null!;
    public RectTransform rewards = null!;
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

    /// <summary>Template for the number of looted items of a rank.</summary>
    public SceneObject lootedItemPrefab = null!;

    private bool isRift;

    protected override CanvasGroup Content => canvasGroup;

    protected override double Settle => isRift ? FadeSeconds : 0;

    protected override (float Seconds, float Size) Exit => (FadeSeconds, 1);

    protected override void Closing()
    {
        if (isRift)
            return;
        leaveButton.Transform.TweenScale(0.25f, FadeSeconds);
        if (ST.GameplayManager.ActiveMode?.Music is { } music)
            ST.AudioManager.PlayMusic(music);
    }

    public void SetUpForLabyrinth(int level, Action onLeave)
    {
        OnClose += onLeave;
        riftButtonsGroup.Object.Active = false;
        ShowTitle(ST.Text("labyrinth"), level);
        leaveButton.Click.Add(Close);
        leaveButton.Transform.TweenScale(1, 0.5).From(0.25f).Delay(0.25).Ease(Ease.OutBack);
    }

    public void ShowOutcome(string text, bool isVictory)
    {
        (outcome.Text, outcome.Color) = (text, isVictory ? ST.Good : Theme.Current.Color("cream"));
        trophy.Object.Active = isVictory;
        if (isVictory)
            FallingImage.Drop(trophy, trophySparks);
    }

    /// <summary>
    /// Shows the buttons of the Eternal Rift. When the window has closed, calls <paramref name="onLevel"/> with the chosen level, or <paramref name="onLeave"/>
    /// if there is none.
    /// </summary>
    public void SetUpForRift(bool heroic, int level, int entriesLeft, Action onLeave, Action<int> onLevel)
    {
        const int levelsPerBoss = 10;
        isRift = true;
        leaveButton.Object.Active = canvasGroup.Interactable = false;
        var choice = onLeave;
        OnClose += () => choice();
        riftButtonsGroup.TweenScale(1, 0.5).From(0.25f).Ease(Ease.OutBack);
        ShowTitle(ST.Text(heroic ? "heroic_rift_completed" : "normal_rift_completed"), level);
        leaveRiftButton.Click.Add(Close);
        SetUp(repeatLevelButton, repeatLevelTitle, level);
        SetUp(nextLevelButton, nextLevelTitle, level + 1);
        SetUp(nextBossLevelButton, nextBossLevelTitle, level / levelsPerBoss * levelsPerBoss + levelsPerBoss);
        entriesLeftText.Text = ST.Text("rift_entries_left", entriesLeft);
        repeatLevelButton.Object.Active = nextLevelButton.Object.Active = nextBossLevelButton.Object.Active = entriesLeftText.Object.Active = entriesLeft > 0;

        void SetUp(Button button, Label title, int next)
        {
            title.Text = ST.Text("level_x", next);
            button.Click.Add(() =>
            {
                choice = () => onLevel(next);
                Close();
            });
        }
    }

    private void ShowTitle(string title, int level)
    {
        mainTitle.Text = title;
        levelTitle.Text = ST.Text("level_x", level);
        canvasGroup.TweenAlpha(1, 0.5).From(0);
    }

    public void ShowCollectedLoot(RecordGroup? collected)
    {
        if (collected is null)
            return;
        if (collected.collectedPlayerXp > 0)
            ItemContainer.AddTo(grid).SetData((int)collected.collectedPlayerXp, masteryXp: false);
        if (collected.collectedMasteryXp > 0)
            ItemContainer.AddTo(grid).SetData((int)collected.collectedMasteryXp, masteryXp: true);
        foreach (var (currency, amount) in collected.collectedCurrency)
            ItemContainer.AddTo(grid).SetData(currency, amount);
        foreach (var (rank, count) in collected.collectedItems)
        {
            var line = lootedItemPrefab.Instantiate(grid).GetInChildren<Label>()!;
            line.Text = $"{count}<br>{ST.ContentManager.GetItemRankName(rank)}<br>{ST.Text("item_smart", count)}";
            line.Color = ST.ContentManager.GetItemGradePresentationData(rank).color;
        }
        rewards.Object.Active = grid.Children.Count > 0;
    }
}
