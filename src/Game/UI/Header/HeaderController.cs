using System.Globalization;
using System.Numerics;

namespace Game;

/// <summary>The bar at the top of the game window. It has a view for play mode and one for menus.</summary>
public partial class HeaderController : Component
{
    private const float FadeTime = 0.25f;
    private const float HiddenHeight = 275;

    // These parts belong to both views.
    public SceneObject overBothMobile = null!;

    /// <summary>Shows the device's local time.</summary>
    public Label time = null!;
    public Label battery = null!;
    public SceneObject dropDownMenuRedDot = null!;

    // Currency counters of both views. Flying currency icons end there.
    public CurrencyContainerController goldContainerMenu = null!;
    public CurrencyContainerController goldContainerGame = null!;
    public CurrencyContainerController gemContainerMenu = null!;
    public CurrencyContainerController gemContainerGame = null!;
    public CurrencyContainerController currencyContainerPrefab = null!;

    /// <summary>Parent of the counters for currencies that only exist in the current world.</summary>
    public RectTransform extraCurrencyContainerParent = null!;

    // These parts belong to the view for play mode.
    public SceneObject heroPassInGameActiveIcon = null!;
    public SceneObject heroPassPlusInGameActiveIcon = null!;
    public CombatDetailsController? combatDetailsController;
    public Label regionName = null!;
    public Label playerLevelGame = null!;
    public Label playerMasteryLevel = null!;
    public Label hp = null!;

    /// <summary>Shows the hero's power.</summary>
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

    // These parts belong to the view for menus.
    public SceneObject heroPassMenuActiveIcon = null!;
    public SceneObject heroPassPlusMenuActiveIcon = null!;

    /// <summary>Shows the avatar, and opens the player details when clicked.</summary>
    public Button playerDetailsButton = null!;
    public Label playerName = null!;
    public Label playerLevelMenu = null!;
    public Slider playerXpSliderMenu = null!;
    public Slider playerMasterySliderMenu = null!;

    public MenuDropDownController menuDropdown = null!;

    /// <summary>The part that slides out when the header is hidden.</summary>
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
    /// Makes the header as wide as the open page. If no page is open, the header is as wide as the game window, so that its buttons stay at the edges.
    /// </summary>
    /// <param name="width">Width of the open page in a wide game window, or 0 if no page is open.</param>
    /// <param name="height">Height that the open page needs, or 0 if it fits any height.</param>
    internal void FitTo(float width, float height)
    {
        headerRect.Widest = width > 0 ? Canvas.ReferenceSize.X : 0;
        headerRect.Opened = width;
        var scaling = headerRect.Object.Get<ScaleToFit>()!;
        scaling.Height = height;
        scaling.InPlay = width == 0;
    }

    /// <summary>Shows the view for the current mode again, after a window has switched to the other view.</summary>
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

    /// <summary>Not used by the game.</summary>
    public EternalRiftLevelBarController? GetEternalRiftHeader() => eternalRiftHeader;

    /// <summary>Not used by the game.</summary>
    public LabyrinthHeaderController? GetLabyrinthHeader() => labyrinthHeaderController;

    /// <summary>Returns the avatar. Rewards that go to the hero himself fly there.</summary>
    public Transform GetAvatarTransform() => playerDetailsButton.Transform;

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

    public void OpenPlayerDetails() => ST.UIManager.OpenPlayerDetails();

    public void RedirectToGems() => RedirectToShop(ShopTabType.Gem, gemContainerMenu);

    public void RedirectToGold() => RedirectToShop(ShopTabType.Gold, goldContainerMenu);

    private static void RedirectToShop(ShopTabType page, CurrencyContainerController container)
    {
        const int neededLevel = 20;
        if (Hub.playerLevelController.playerLevel >= neededLevel)
        {
            // Close windows that would cover the shop. Windows without a close button stay, because the player must make a choice there.
            foreach (var window in ST.UIManager.BehindHeaderOverlayCanvas.GetAllInChildren<Window>(includeInactive: false))
                if (window.closeButton is not null)
                    window.Close();
            ST.UIManager.RedirectToShopTab(page);
        }
        else
            ST.UIManager.BubbleNotification(container.Transform, ST.Text("unlock_at_level_x", neededLevel), offset: Vector3.Zero);
    }

    public void BubbleLevelXp() => BubbleXp(levelXpButton, "level", Hub.playerLevelController.currentXp, Hub.playerLevelController.RequiredXpForNextLevel());

    public void BubbleMasteryXp() => BubbleXp(masteryXpButton, "mastery", ST.MasteryManager.GetMasteryCurrentXp(), ST.MasteryManager.GetMasteryNextLevelXp());

    private static void BubbleXp(Button button, string nameKey, float current, float needed) => ST.UIManager.BubbleNotification(
        button.Transform, $"{ST.Text(nameKey)}   {ST.FormatNumber(current)} / {ST.FormatNumber(needed)} {ST.Text("xp")}", offset: Vector3.Zero);

    private void UpdateMobileStatus()
    {
        time.Text = Device.LocalTime.ToString("HH:mm", CultureInfo.InvariantCulture);
        battery.Text = MathF.Abs(Device.Battery * 100).ToString("F0", CultureInfo.InvariantCulture) + "%";
    }
}
