using System.Globalization;
using System.Numerics;

namespace Game;

/// <summary>The bar at the top, with a view for play and one for menus. One file a concern; this one holds the parts and the two views.</summary>
public partial class HeaderController : Component
{
    private const float FadeTime = 0.25f;
    private const float HiddenHeight = 275;

    // Over both views.
    public SceneObject overBothMobile = null!;

    /// <summary>The device's clock.</summary>
    public Label time = null!;
    public Label battery = null!;
    public SceneObject dropDownMenuRedDot = null!;

    // Counters of both views; flying icons of the currencies go there.
    public CurrencyContainerController goldContainerMenu = null!;
    public CurrencyContainerController goldContainerGame = null!;
    public CurrencyContainerController gemContainerMenu = null!;
    public CurrencyContainerController gemContainerGame = null!;
    public CurrencyContainerController currencyContainerPrefab = null!;

    /// <summary>The row of counters of what only this world pays.</summary>
    public RectTransform extraCurrencyContainerParent = null!;

    // The view for play.
    public SceneObject heroPassInGameActiveIcon = null!;
    public SceneObject heroPassPlusInGameActiveIcon = null!;
    public CombatDetailsController? combatDetailsController;
    public Label regionName = null!;
    public Label playerLevelGame = null!;
    public Label playerMasteryLevel = null!;
    public Label hp = null!;

    /// <summary>The hero's power.</summary>
    public Label attack = null!;
    public Label levelXpText = null!;
    public Label masteryXpText = null!;
    public Slider playerXpSliderGame = null!;
    public Slider playerMasterySliderGame = null!;
    public Slider playerHpBar = null!;
    public SceneObject lowHpWarning = null!;
    public Image lowHpGlow = null!;
    public EternalRiftLevelBarController? eternalRiftHeader;
    public Button levelXpButton = null!;
    public Button masteryXpButton = null!;
    public LabyrinthHeaderController? labyrinthHeaderController;
    public HeaderTimeLeftController timeLeftController = null!;

    // The view for menus.
    public SceneObject heroPassMenuActiveIcon = null!;
    public SceneObject heroPassPlusMenuActiveIcon = null!;

    /// <summary>The avatar.</summary>
    public Button playerDetailsButton = null!;
    public Label playerName = null!;
    public Label playerLevelMenu = null!;
    public Slider playerXpSliderMenu = null!;
    public Slider playerMasterySliderMenu = null!;

    public MenuDropDownController menuDropdown = null!;

    /// <summary>What slides away as a whole.</summary>
    public RectTransform headerRect = null!;
    public CanvasGroup gameViewGroup = null!;
    public CanvasGroup menuViewGroup = null!;
    public Button breadCrumbButtonMenu = null!;
    public Button breadCrumbButtonGame = null!;

    [NotAuthored] public bool isHidden;

    private static GameplayManager Hub => ST.GameplayManager;

    public void SwitchToGameView()
    {
        Fade(gameViewGroup, menuViewGroup);
        UpdatePlayerInfo();
        UpdatePlayerHpBar();
    }

    public void SwitchToMenuView()
    {
        Fade(menuViewGroup, gameViewGroup);
        playerName.Text = RichText.Literal(ST.SaveManager.playerAccountData.playerName);
    }

    /// <summary>
    /// Fits the header to the window: from edge to edge over the world, so that buttons keep their place; as wide as the page while one is open.
    /// </summary>
    /// <param name="width">Of the page in a wide window; 0 = none is open.</param>
    /// <param name="height">For which the page was drawn; 0 = for any.</param>
    internal void FitTo(float width, float height)
    {
        (headerRect.Widest, headerRect.Opened) = (width > 0 ? Canvas.ReferenceSize.X : 0, width);
        var scaling = headerRect.Object.Get<ScaleToFit>()!;
        (scaling.Height, scaling.InPlay) = (height, width == 0);
    }

    /// <summary>A window that wanted the other view has closed.</summary>
    public void SwitchBack()
    {
        if (ST.UIManager.uiHidden)
            SwitchToGameView();
        else
            SwitchToMenuView();
    }

    private static void Fade(CanvasGroup shown, CanvasGroup hidden)
    {
        Tweens.Stop(shown);
        Tweens.Stop(hidden);
        shown.TweenAlpha(1, FadeTime);
        hidden.TweenAlpha(0, FadeTime);
        shown.BlocksTouches = shown.Interactable = true;
        hidden.BlocksTouches = hidden.Interactable = false;
    }

    public void HideHeader() => Slide(true);

    public void ShowHeader() => Slide(false);

    private void Slide(bool away)
    {
        if (isHidden == away)
            return;
        isHidden = away;
        headerRect.TweenAnchoredY(away ? HiddenHeight : 0, FadeTime);
    }

    public void SetRegionName(string rName) => regionName.Text = rName;

    public void ShowTimeLeft() => timeLeftController.Object.Active = true;

    public void HideTimeLeft() => timeLeftController.Object.Active = false;

    public HeaderTimeLeftController GetTimeLeftController() => timeLeftController;

    public EternalRiftLevelBarController? GetEternalRiftHeader() => eternalRiftHeader;

    public LabyrinthHeaderController? GetLabyrinthHeader() => labyrinthHeaderController;

    /// <summary>Flying rewards go there.</summary>
    public Transform GetAvatarTransform() => playerDetailsButton.Transform;

    // Touches.

    public void BreadCrumbButtonOnClick()
    {
        ST.AudioManager.PlaySound("ButtonPositive");
        if (menuDropdown.justClosed)
            return;
        if (menuDropdown.isOpen)
            menuDropdown.Close();
        else
            menuDropdown.Open();
    }

    public void OpenPlayerDetails()
    {
        ST.AudioManager.PlaySound("ButtonPositive");
        ST.UIManager.OpenPlayerDetails();
    }

    public void RedirectToGems() => RedirectToShop(ShopTabType.Gem, gemContainerMenu);

    public void RedirectToGold() => RedirectToShop(ShopTabType.Gold, goldContainerMenu);

    private static void RedirectToShop(ShopTabType page, CurrencyContainerController asked)
    {
        const int neededLevel = 20;
        if (Hub.playerLevelController.playerLevel >= neededLevel)
        {
            // They would lie over the shop. A choice that he has to make has no cross, and stays.
            foreach (var window in ST.UIManager.BehindHeaderOverlayCanvas.GetAllInChildren<Window>(includeInactive: false))
                if (window.closeButton is not null)
                    window.Close();
            ST.UIManager.RedirectToShopTab(page);
        }
        else
            ST.UIManager.BubbleNotification(
                asked.Transform, ST.Text("unlock_at_level_x", neededLevel), targetType: TutorialTargetType.RectTransformSSOverlay, offset: Vector3.Zero);
    }

    public void BubbleLevelXp() => BubbleXp(levelXpButton, "level", Hub.playerLevelController.currentXp, Hub.playerLevelController.RequiredXpForNextLevel());

    public void BubbleMasteryXp() => BubbleXp(masteryXpButton, "mastery", ST.MasteryManager.GetMasteryCurrentXp(), ST.MasteryManager.GetMasteryNextLevelXp());

    private static void BubbleXp(Button button, string nameKey, float current, float needed) => ST.UIManager.BubbleNotification(
        button.Transform, $"{ST.Text(nameKey)}   {ST.FormatNumber(current)} / {ST.FormatNumber(needed)} {ST.Text("xp")}",
        targetType: TutorialTargetType.RectTransformSSOverlay, offset: Vector3.Zero);

    private void UpdateMobileStatus()
    {
        time.Text = Device.LocalTime.ToString("HH:mm", CultureInfo.InvariantCulture);
        battery.Text = MathF.Abs(Device.Battery * 100).ToString("F0", CultureInfo.InvariantCulture) + "%";
    }
}
