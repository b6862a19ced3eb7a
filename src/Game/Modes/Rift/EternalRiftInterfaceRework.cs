using System.Collections;
using System.Text;
using static Game.GameProgressConfig;

namespace Game;

/// <summary>The window of the Eternal Rift. Lets the player choose a normal or heroic level, and enter or sweep it.</summary>
public partial class EternalRiftInterfaceRework : PlainWindow
{
    public enum ERInterfaceMode
    {
        Normal = 0,
        Heroic = 1,
    }

    private const int MaxLevelsAhead = EternalRiftSettings.maxHigherLevelCanBeSeen, LevelsUntilSnapButton = 25, Levels = 10_000;

    public SceneObject sweepRedBadge = null!;
    public SceneObject enterRedBadge = null!;
    public Sprite? normalChest;
    public Sprite? epicChest;
    public Button enterButton = null!;
    public Button leaderboardButtonNormal = null!;
    public Button leaderboardButtonHeroic = null!;
    public Button snapToCurrentButton = null!;
    public CanvasGroup generalCanvasGroup = null!;
    public Label textsLeft = null!;
    public Label textsRight = null!;

    /// <summary>Warns the player that the enemies have a higher level than the hero.</summary>
    public Label strongEnemies = null!;
    public Image bg = null!;
    public Image topGlow = null!;
    public Image selectedLevelHighlight = null!;
    public Image uniqueDropIcon = null!;
    public UiSparks particles = null!;
    public Image[] treasureChestIcons = [];
    public InfiniteScrollView levelBoxesScroll = null!;
    public SceneObject iconPowerCore = null!;

    public CanvasGroup normalModeArtCanvasGroup = null!;
    public RectTransform normalModeArtRectTransform = null!;
    public Color selectedLevelColorNormal = new(0.45f, 0.98f, 1), topGlowColorNormal = new(0.25f, 0.7f, 0.48f), bgColorNormal = new(0.3f, 0.45f, 0.6f),
        particleColorNormal = new(0.33f, 0.82f, 1);

    public CanvasGroup heroicModeTitleCanvasGroup = null!;
    public CanvasGroup heroicModeArtCanvasGroup = null!;
    public RectTransform heroicModeArtRectTransform = null!;
    public RectTransform uniqueDropsItemContainer = null!;
    public Toggle heroicModeToggle = null!;
    public List<AffixContainerController> affixContainers = [];
    public Color selectedLevelColorHeroic = new(0.45f, 0.98f, 1), topGlowColorHeroic = new(0.25f, 0.7f, 0.48f), bgColorHeroic = new(0.3f, 0.45f, 0.6f),
        particleColorHeroic = new(0.33f, 0.82f, 1);

    /// <summary>Id of the quest that unlocks heroic runs.</summary>
    public int heroicQuestId = 42;

    /// <summary>Whether the heroic mode is selected. Kept when the window closes.</summary>
    [NotAuthored] public static bool heroicModeOn;

    private ERInterfaceMode? currentMode;
    private int selectedLevel = -1;
    private double nextTexts;
    private bool ready, heroicOverride;

    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    private static PlayerEternalRiftData Record => Progress.eternalRiftData;

    /// <summary>Number of daily entries that have been used. Additional runs that a quest has allowed don't count.</summary>
    private static int Used => Math.Min(Progress.GetUsedLimit(LimitedUseageContent.EternalRift), EternalRiftController.DailyEntries);

    private static int Highest => Record.GetHighest(heroicModeOn);

    private int EffectiveLevel => selectedLevel + (heroicModeOn ? EternalRiftSettings.heroicEquivalentNormalLevelOffset : 0);

    private int EnemyLevel => EternalRiftWaveSpawner.EnemyLevelAt(selectedLevel, 1, heroicModeOn);

    private int HalfOfStrip => levelBoxesScroll.visibleItemCount / 2;

    public static bool IsInHeroicMode() => heroicModeOn;

    protected override CanvasGroup Content => generalCanvasGroup;

    protected override (float Seconds, float Size) Exit => (0.2f, 0.95f);

    protected override string CloseSound => "ButtonNegative";

    protected override void Closing()
    {
        ready = false;
        ST.SaveManager.SavePlayerProgressData();
    }

    /// <summary>Selects normal or heroic mode. Call this immediately after creating the window.</summary>
    public void SetHeroicToggle(bool heroic)
    {
        heroicOverride = heroic;
        heroicModeToggle.SetSilently(heroic);
        SwitchState(heroic ? ERInterfaceMode.Heroic : ERInterfaceMode.Normal, instant: true);
    }

    protected override void Created()
    {
        sweepRedBadge.Active = enterRedBadge.Active = enterButton.Interactable = false;
    }

    protected override void FirstFrame()
    {
        base.FirstFrame();
        uniqueDropsItemContainer.Object.Active = false;
        leaderboardButtonNormal.Click.Add(static () => ST.UIManager.OpenLeaderboard(LeaderboardDataFactory.eternalRiftData));
        leaderboardButtonHeroic.Click.Add(static () => ST.UIManager.OpenLeaderboard(LeaderboardDataFactory.heroicRiftData));
        enterButton.Click.Add(Enter);
        Progress.AddOrUpdateLimit(LimitedUseageContent.EternalRift, EternalRiftSettings.dailyFreeRifts, ResetType.IntervalInDailyMidnight, 0, 1);
        ready = true;
        SetUpSweep();
        ST.UIManager.TriggerCloseBottomPopUps();
        heroicModeToggle.Changed.Add(OnHeroicModeToggle);
        levelBoxesScroll.totalItems = Levels;
        levelBoxesScroll.OnScrollUpdate += OnScrollUpdate;
        if (!heroicOverride)
            heroicModeToggle.IsOn = Record.lastPlayedHeroic;
        levelBoxesScroll.topmostIndex = Rift.GetOfferedLevel(heroicModeOn);
        snapToCurrentButton.Click.Add(() => levelBoxesScroll.SnapTo(Math.Max(1, Highest) + HalfOfStrip));
        // Wait until the list has created its boxes.
        this.CallAfter(() => Rift.tutorialController.StartInterfaceTutorial(
            normalModeArtCanvasGroup.Transform, levelBoxesScroll.Transform, textsLeft.Transform.Parent!,
            textsRight.Transform, heroicModeToggle.Transform, enterButton.Transform,
            levelBoxesScroll.scrollRect, () => levelBoxesScroll.SnapTo(Rift.GetOfferedLevel(heroicModeOn) + HalfOfStrip)), 0);
    }

    protected override IEnumerator Appear()
    {
        generalCanvasGroup.Transform.TweenScale(1, 0.25).From(0.9f);
        generalCanvasGroup.TweenAlpha(1, 0.4).From(0);
        foreach (Component part in (Component[])[enterButton, leaderboardButtonNormal, leaderboardButtonHeroic, closeButton!])
            part.Transform.TweenScale(1, 0.4).From(0).Delay(0.1).Ease(Ease.OutBack);
        foreach (var art in (RectTransform[])[normalModeArtRectTransform, heroicModeArtRectTransform])
            art.TweenAnchoredY(art.AnchoredPosition.Y, 0.75).From(art.AnchoredPosition.Y + 25).Ease(Ease.OutSine);
        if (Record.lastSavedSession is null)
            yield break;
        generalCanvasGroup.Interactable = false;
        yield return Wait.Seconds(0.25);
        ContinueRiftPopup();
        while (Record.lastSavedSession is not null)
            yield return null;
    }

    public void OnHeroicModeToggle(bool value)
    {
        if (!value || ST.QuestManager.IsQuestActiveOrCompleted(heroicQuestId))
        {
            SwitchState(value ? ERInterfaceMode.Heroic : ERInterfaceMode.Normal, instant: false);
            return;
        }
        heroicModeToggle.SetSilently(false);
        ShowBubble(heroicModeToggle.Transform, QuestManager.GetOpensWithText(heroicQuestId), 4, isAttached: true);
    }

    private static void ShowBubble(Transform at, string text, float seconds, bool isAttached = false) => ST.UIManager.BubbleNotification(
        at, text, seconds, attachToTarget: isAttached, offset: new(0, 75, 0));

    public void SwitchState(ERInterfaceMode mode, bool instant)
    {
        if (currentMode == mode)
            return;
        currentMode = mode;
        bool heroic = heroicModeOn = mode == ERInterfaceMode.Heroic;
        double seconds = instant ? 0 : 0.5;
        bool hasBoard = ST.GameplayManager.playerLevelController.playerLevel >= EternalRiftSettings.minLevelForViewLeaderboard;
        leaderboardButtonNormal.Object.Active = hasBoard && !heroic;
        leaderboardButtonHeroic.Object.Active = hasBoard && heroic;
        foreach (var art in (Transform[])[normalModeArtRectTransform, heroicModeArtRectTransform])
            art.TweenScale(1, seconds).From(1.2f).Ease(Ease.OutBack);
        heroicModeToggle.Transform.TweenScale(1, seconds).From(1.25f).Ease(Ease.OutBack);
        Fade(normalModeArtCanvasGroup, !heroic);
        Fade(heroicModeArtCanvasGroup, heroic);
        Fade(heroicModeTitleCanvasGroup, heroic);
        Tint(bg, heroic ? bgColorHeroic : bgColorNormal);
        Tint(topGlow, heroic ? topGlowColorHeroic : topGlowColorNormal);
        Tint(selectedLevelHighlight, heroic ? selectedLevelColorHeroic : selectedLevelColorNormal);
        Tint(particles, heroic ? particleColorHeroic : particleColorNormal);
        selectedLevel = -1;
        levelBoxesScroll.SnapTo(Rift.GetOfferedLevel(heroic) + HalfOfStrip);

        void Fade(CanvasGroup part, bool isShown)
        {
            Tweens.Stop(part);
            part.TweenAlpha(isShown ? 1 : 0, 0.5).Ease(Ease.OutSine);
        }

        void Tint(Graphic part, Color color)
        {
            Tweens.Stop(part);
            part.TweenColor(color, seconds).Ease(Ease.OutSine);
        }
    }

    private void OnScrollUpdate()
    {
        foreach (var item in levelBoxesScroll.visibleItems)
            if (item.Get<EternalRiftLevelBoxController>() is { canvasGroup.Interactable: true } box)
            {
                box.button.Click.Clear();
                box.button.Click.Add(() => SelectLevel(box.level, box));
            }
        int level = Math.Clamp(levelBoxesScroll.topmostIndex, 1, Levels);
        if (level == selectedLevel)
            return;
        if (level > Highest + MaxLevelsAhead)
        {
            levelBoxesScroll.SnapTo(Highest + MaxLevelsAhead + HalfOfStrip);
            ShowBubble(selectedLevelHighlight.Transform, ST.Text("max"), 1.5f);
            return;
        }
        selectedLevel = level;
        ST.AudioManager.PlaySound("SliderClick");
        ST.GameplayManager.hapticController.OrNull()?.Haptic();
        ShowLevel();
    }

    public void SelectLevel(int level, EternalRiftLevelBoxController levelBox)
    {
        if (level > Highest + MaxLevelsAhead)
        {
            ShowBubble(levelBox.Transform, ST.Text("max"), 1.5f);
            return;
        }
        ST.AudioManager.PlaySound(selectedLevel < level ? "ButtonPositive" : "ButtonNegative");
        // Set this before scrolling. Otherwise the list would play its own sound as well.
        selectedLevel = level;
        levelBox.ClickEffect();
        levelBoxesScroll.SnapTo(level + HalfOfStrip);
        ShowLevel();
    }

    private void ShowLevel()
    {
        int levelsAhead = selectedLevel - Highest;
        snapToCurrentButton.Object.Active = Math.Abs(levelsAhead) > LevelsUntilSnapButton;
        snapToCurrentButton.Transform.LocalScale = new(levelsAhead > 0 ? 1 : -1, 1, 1);
        UpdateUniqueDrops();
        nextTexts = 0;
        UpdateTreasureIcons();
    }

    protected override void Frame()
    {
        if (!ready || selectedLevel < 1)
            return;
        bool hasEntry = EternalRiftController.EntriesLeft > 0;
        enterButton.Interactable = hasEntry && selectedLevel <= Rift.GetMaxLevelSkippable(heroicModeOn);
        // Don't draw attention to the enter button if the level would kill the hero.
        enterRedBadge.Active = enterButton.Interactable && !EternalRiftController.IsDeadly(selectedLevel, heroicModeOn);
        sweepGroup.Active = hasEntry && Highest >= selectedLevel;
        if (sweepGroup.Active)
            UpdateSweepGroup();
        else
            sweepButton.Interactable = false;
        sweepRedBadge.Active = sweepButton.Interactable;
        if (Time.RealNow < nextTexts)
            return;
        nextTexts = Time.RealNow + 0.25;
        UpdateTexts();
    }

    private readonly StringBuilder left = new(), right = new();

    public void UpdateTexts()
    {
        int used = Used, level = EffectiveLevel;
        left.Clear();
        right.Clear();
        Row(ST.Text("highest_level"), $"{Highest}");
        Row(
            ST.Text("daily_entry"),
            $"<color={(used < EternalRiftController.DailyEntries ? "green" : "red")}>{used}</color> / {EternalRiftController.DailyEntries}");
        Row(ST.Text("refresh_time_left"), Progress.GetTimeRemaining(LimitedUseageContent.EternalRift));
        Row("", "");
        Row(ST.Text("selected_level"), $"{selectedLevel}");
        string map = ST.Text("rift_map_name_" + Rift.GetLevelEnvironment(selectedLevel).ToString().ToLowerInvariant());
        Row(ST.Text("map"), $"<color={ST.ColorToHex(Rift.GetEnvironmentSettingFor(selectedLevel).environmentColor)}>{map}</color>");
        Row(ST.Text("difficulty"), DifficultyText());
        float xp = GetEternalRiftXpReward(level, ST.GameplayManager.playerLevelController.playerLevel, heroicModeOn);
        Row(ST.Text("xp_reward"), $"{ST.FormatNumber(xp, ignoreDecimalsBelow1k: false)} {ST.Text("xp")}");
        Row(ST.Text("gold_boost"), $"{EternalRiftSettings.GetGoldBoostPercentForLevel(level, heroicModeOn)}%");
        Row(ST.CurrencyManager.GetCurrencyName(CurrencyType.ForgingDust, 100), $"{EternalRiftSettings.GetForgingDustRewardForLevel(level, heroicModeOn)}");
        iconPowerCore.Active = level >= EternalRiftSettings.powerCoreDropAfterLevel;
        if (level >= EternalRiftSettings.powerCoreDropAfterLevel)
            Row(ST.CurrencyManager.GetCurrencyName(CurrencyType.PowerCore, 100), $"{GetEternalRiftPowerCoreDropAmountForLevel(level, heroicModeOn)}");
        uniqueDropIcon.Object.Active = heroicModeOn && uniqueDropsItemContainer.Object.Active;
        if (uniqueDropIcon.Object.Active)
        {
            float chance = EternalRiftSettings.GetUniqueDropChanceFor(selectedLevel) * 100;
            left.Append($"<br><br>{ST.Text("unique_drop_chance")} ({ST.FormatNumber(chance, ignoreDecimalsBelow1k: false)}%)");
        }
        // Setting the same text again costs nothing, because labels then keep their layout.
        (textsLeft.Text, textsRight.Text) = (left.ToString(), right.ToString());
        strongEnemies.Object.Active = !sweepGroup.Active && EnemyLevel > ST.GameplayManager.playerLevelController.playerLevel;
        strongEnemies.Text = ST.Text("enemies_of_level_x", EnemyLevel);
        ShowAffixes();

        void Row(string label, string value)
        {
            left.Append(label).Append("<br>");
            right.Append(value).Append("<br>");
        }
    }

    private int shownAffixLevel = -1;

    /// <summary>Shows the affixes of the selected level. Only heroic runs have any.</summary>
    private void ShowAffixes()
    {
        int level = heroicModeOn ? selectedLevel : 0;
        if (shownAffixLevel == level)
            return;
        shownAffixLevel = level;
        var affixes = heroicModeOn ? EternalRiftSettings.GetEternalRiftAffixesForLevel(level) : [];
        for (int i = 0; i < affixContainers.Count; i++)
        {
            affixContainers[i].Object.Active = i < affixes.Count;
            if (i < affixes.Count)
                affixContainers[i].SetData(affixes[i]);
        }
    }

    private string DifficultyText()
    {
        const string orange = "#FFA500";
        bool isHard = selectedLevel % EternalRiftSettings.everyHardLevel == 0, isMedium = selectedLevel % EternalRiftSettings.everyMediumLevel == 0;
        string normal = ST.Text("difficulty_normal"), medium = ST.Text("difficulty_medium");
        if (Highest >= selectedLevel)
            return isHard ? Colored(orange, medium) : isMedium ? normal : Colored("green", medium);
        // The difficulty of a new level also depends on the hero's level.
        float levelRatio = (float)EnemyLevel / ST.GameplayManager.playerLevelController.playerLevel;
        return EternalRiftController.IsDeadly(selectedLevel, heroicModeOn) ? Colored("red", ST.Text("difficulty_deadly"))
            : isHard || levelRatio > 1.2f ? Colored("red", ST.Text("difficulty_hard"))
            : isMedium || levelRatio > 1 ? Colored(orange, medium)
            : normal;

        static string Colored(string color, string text) => $"<color={color}>{text}</color>";
    }

    public void UpdateTreasureIcons()
    {
        int chests = selectedLevel <= Highest ? 1
            : selectedLevel % EternalRiftSettings.everyHardLevel == 0 ? 3
            : selectedLevel % EternalRiftSettings.everyMediumLevel == 0 ? 2
            : 1;
        for (int i = 0; i < treasureChestIcons.Length; i++)
        {
            treasureChestIcons[i].Object.Active = i < chests;
            treasureChestIcons[i].Sprite = heroicModeOn ? epicChest : normalChest;
        }
    }

    /// <summary>Shows the items that only the heroic boss of this level drops.</summary>
    public void UpdateUniqueDrops()
    {
        uniqueDropsItemContainer.Object.Active = false;
        if (!heroicModeOn || selectedLevel % EternalRiftSettings.everyHardLevel != 0
            || ST.ContentManager.GetItemIdsWithSpecificEnemyDrop(Rift.GetBossTypeForLevel(selectedLevel)) is not { Count: > 0 } ids)
            return;
        uniqueDropsItemContainer.DestroyAllChildren();
        uniqueDropsItemContainer.Object.Active = true;
        foreach (int id in ids)
        {
            var item = ContentDatabase.CreateItemData(id, ItemRank.Ascended, 1, ItemRefinementQuality.Normal)!;
            item.rankRoll = -1;
            var slot = ItemContainer.AddTo(uniqueDropsItemContainer);
            slot.SetData(item);
            slot.CompactMode(0.65f, -4.2f, removeListeners: false);
            slot.opensOnOverlay = true;
        }
    }

    public void Enter()
    {
        if (!ready)
            return;
        if (ST.GameplayManager.player.IsUsingTestItem)
        {
            ST.UIManager.ShowTestItemText();
            return;
        }
        ST.GameplayManager.StartEternalRift(selectedLevel, heroicModeOn, continueSession: false, forceStart: false);
        Close();
    }

    public void ContinueRiftPopup()
    {
        if (Record.lastSavedSession is not { } session)
            return;
        string heroic = session.heroicModeOn ? $"  <b>({ST.Text("heroic")})</b>" : "";
        var question = ST.UIManager.ShowGenericPopUp(
            ST.Text("continue"),
            $"{ST.Text("unfinished_rift")}<br><br><b>{ST.Text("level")}:</b> {session.activeLevel}  <b>{ST.Text("floor")}:</b> {session.NextFloor}{heroic}",
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Negative, AskToGiveUp),
                new(ST.Text("continue"), ButtonGenericTypes.Positive, EnterPreviousSession),
            ],
            450, hideCloseButtons: true);
        question.putOff = Close;
    }

    private void AskToGiveUp()
    {
        var question = ST.UIManager.ShowGenericPopUp(
            ST.Text("rift_give_up"), ST.Text("rift_give_up_desc"),
            [new(ST.Text("later"), ButtonGenericTypes.Neutral, Close), new(ST.Text("rift_give_up"), ButtonGenericTypes.Negative, Rift.ClearSessionData)],
            400, hideCloseButtons: true);
        question.putOff = Close;
    }

    public void EnterPreviousSession()
    {
        if (!ready)
            return;
        ST.AudioManager.PlaySound("ButtonPositive");
        ST.GameplayManager.StartEternalRift(-1, heroic: false, continueSession: true, forceStart: false);
        Close();
    }
}
