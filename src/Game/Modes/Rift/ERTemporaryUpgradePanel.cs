using System.Collections;

namespace Game;

/// <summary>Lets the player choose an upgrade when the hero has gained a level in the run. The game is paused while the window is open.</summary>
public class ERTemporaryUpgradePanel : PlainWindow
{
    private const float FadeSeconds = 0.25f;

    public Image bg1 = null!;
    public Image bg2 = null!;
    public Label levelTitle = null!;
    public ERTemporaryUpgradeHolder temporaryUpgradeHolderPrefab = null!;
    public RectTransform temporaryUpgradeContainer = null!;
    public CanvasGroup Group = null!;
    public UiSparks? gemsParticleEffect;

    /// <summary>The temporary level for which the player is choosing an upgrade. The hero may have reached a higher one in the meantime.</summary>
    [NotAuthored] public int level;

    private readonly List<ERTemporaryUpgradeHolder> selectedUpgradeHolders = [];

    private static EternalRiftController Rift => ST.GameplayManager.eternalRiftController;

    private static EternalRiftLevelBarController Header => ST.UIManager.headerController!.eternalRiftHeader!;

    private static CanvasGroup? Overlay => ST.UIManager.OverlayCanvasRect.Get<CanvasGroup>();

    protected override CanvasGroup Content => Group;

    protected override (float Seconds, float Size) Exit => (FadeSeconds, 1);

    protected override string? CloseSound => null;

    protected override void Created()
    {
        Group.Interactable = false;
        Time.Stopped.While(this);
    }

    /// <summary>Doesn't show the window yet, because the player may have to make other choices first.</summary>
    protected override void FirstFrame() { }

    protected override IEnumerator Appear()
    {
        DecideUpgrades();
        levelTitle.Text = ST.Text("level_x", level);
        bg1.TweenAlpha(0.985f, 0.2).From(0);
        bg2.TweenAlpha(0.85f, 0.2).From(0);
        ShowOverlay(false, 0.3);
        // Disable the menu button, because the menu would open behind the cards.
        ST.UIManager.headerController!.breadCrumbButtonGame.Interactable = false;
        Header.EnableBarLevelUpEffect();
        if (selectedUpgradeHolders.Count > 0)
            ShowBars(false);
        ST.AudioManager.PlaySound("ERTemporaryUpgradeStart", isForced: true);
        foreach (var card in selectedUpgradeHolders)
        {
            card.Flash();
            card.OnScrollComplete();
        }
        yield return Wait.Seconds(0.3);
        ST.AudioManager.PlaySound("ERTemporaryUpgradeAppear", isForced: true);
        if (selectedUpgradeHolders.Count == 0)
            Close();
        else
            // The window interrupts a fight. The player may be pressing where a card appears, to steer the hero.
            yield return Wait.Seconds(0.5);
    }

    protected override void Deactivated()
    {
        // Only a window that has been shown has hidden the lower part of the header.
        if (selectedUpgradeHolders.Count > 0)
            ShowBars(true);
    }

    /// <summary>Shows or hides the lower part of the header, where this window has its title.</summary>
    private static void ShowBars(bool isShown)
    {
        if (ST.UIManager.OrNull() is not { } ui)
            return;
        ui.headerController.OrNull()?.eternalRiftHeader.OrNull()?.belowBar.Object.Active = isShown;
        ui.bossHeaderController.OrNull()?.Transform.Parent?.Object.Active = isShown;
    }

    private static void ShowOverlay(bool isShown, double seconds)
    {
        if (Overlay is not { } overlay)
            return;
        Tweens.Stop(overlay);
        overlay.TweenAlpha(isShown ? 1 : 0, seconds);
        overlay.Interactable = overlay.BlocksTouches = isShown;
    }

    public void DecideUpgrades()
    {
        temporaryUpgradeContainer.DestroyAllChildren();
        selectedUpgradeHolders.Clear();
        foreach (var upgrade in Rift.temporaryAbilityController.GetRandomTemporaryAbilities())
        {
            var card = temporaryUpgradeHolderPrefab.Instantiate(temporaryUpgradeContainer);
            card.SetAbility(upgrade, true, () => OnUpgradePicked(upgrade, card));
            selectedUpgradeHolders.Add(card);
        }
    }

    public void OnUpgradePicked(EternalRiftTemporaryUpgrade upgrade, ERTemporaryUpgradeHolder holder)
    {
        if (!Group.Interactable)
            return;
        Close();
        foreach (var card in selectedUpgradeHolders)
        {
            Tweens.Stop(card.Transform);
            card.Transform.TweenScale(card == holder ? 1.1f : 0.8f, 0.2);
        }
        ST.AudioManager.PlaySound("ERTemporaryUpgradeSelect", isForced: true);
        Rift.temporaryAbilityController.TemporaryUpgradeAbilityLevelUp(upgrade, instant: false);
    }

    protected override void Closing()
    {
        Group.BlocksTouches = false;
        gemsParticleEffect?.Rate = 0;
        ST.UIManager.headerController!.breadCrumbButtonGame.Interactable = true;
        Header.ResetBar();
        ShowOverlay(true, FadeSeconds);
    }
}
