using System.Numerics;

namespace Game;

/// <summary>
/// The window for one item. Shows its details, and lets the player upgrade, equip, secure, salvage or move it. Other players' items are read-only.
/// </summary>
public partial class ItemPopUp : PanelWindow
{
    private const int RefreshCall = 337756441;
    private static readonly Color NormalLine = new(1, 0.775f, 0.6f), LockedLine = new(0.125f, 0.2f, 0.27f);

    public RectTransform window = null!;

    public ItemContainer viewingItemContainer = null!;
    public JewelSocketDisplayerGroup? activeJewelSocketDisplayerGroup;
    public Label titleName = null!;
    public Label itemRank = null!;
    public Label itemLevel = null!;
    public Label itemRefinement = null!;
    public Label masteryText = null!;
    public Label descriptionText = null!;

    /// <summary>The line above <see cref="masteryText"/>.</summary>
    public Image seperator = null!;

    // Tinted with the color of the rank.
    public Image titleBg = null!;
    public Image rankBg = null!;
    public Image glowBg = null!;

    public Label itemPowerText = null!;
    public Button itemPowerButton = null!;
    public Image testItemIcon = null!;
    public Image timedItemIcon = null!;
    public Label expireText = null!;
    public Label itemInStashText = null!;

    public RectTransform statContainerRect = null!;
    public RectTransform statLinesContainer = null!;
    public StatLineController statLinePrefab = null!;
    public SceneObject statLineSeperatorPrefab = null!;

    /// <summary>A slider with the item's rank power, and a text with its value.</summary>
    public RectTransform gradeRankRollSliderPrefab = null!;

    public RectTransform materialContainerRect = null!;
    public ItemContainer upgradeMaterialContainer = null!;
    public Label upgradeMaterialText = null!;
    public GenericButton upgradeButton = null!;
    public GenericButton upgradeToMax = null!;

    // Only shown for relics.
    public Slider xpSlider = null!;
    public Label xpText = null!;

    public GenericButton equipButton = null!;
    public GenericButton moveToStashButton = null!;
    public Button salvageButton = null!;
    public Button secureButton = null!;

    public CanvasGroup securedItemGroup = null!;

    public Vector2 statContainerRectRelicPos = new(0, 502);
    public Vector2 itemPowerBaseAnchorPos = new(80, -265);

    /// <summary>Offset added to <see cref="itemPowerBaseAnchorPos"/> for ranks that are shown with a number, to make space for it.</summary>
    public Vector2 itemPowerAnchorPossAddIfRankSpecific = new(0, -13);

    [NotAuthored] public Vector3 initialSecureButtonPosition;
    [NotAuthored] public QVInventory.QVItemData? itemData;

    [NotAuthored] public bool itemUpgradedOnce;

    /// <summary>Called after the player has equipped or unequipped the item in this window.</summary>
    public Event OnEquipItem = new();

    [NotAuthored] public List<Label> mainUpgradingStatLines = [];
    [NotAuthored] public List<Label> bonusStatLines = [];

    /// <summary>Whether jewels open on the overlay canvas.</summary>
    [NotAuthored] public bool openOverlay;

    /// <summary>Whether the item can only be viewed, because it doesn't belong to the player.</summary>
    [NotAuthored] public bool readOnly;

    [NotAuthored] public Routine? upgradeCoroutine;

    private bool isRelic => itemData?.itemType == ItemGreaterType.Relic;

    private static QVInventory Inventory => ST.GameplayManager.player.inventory;

    protected override Pace Motion => Pace.Quick;

    protected override string? CloseSound => null;

    protected override string? TouchSound => "ItemPopUpClose";

    protected override void Created()
    {
        base.Created();
        initialSecureButtonPosition = new(((RectTransform)secureButton.Transform).AnchoredPosition, 0);
    }

    protected override void Activated()
    {
        ST.CurrencyManager.OnCurrencyChange.While(this, CurrencyChanged);
        ST.ContentManager.OnItemExpired.While(this, ItemExpired);
    }

    public void SetData(QVInventory.QVItemData itemData)
    {
        this.itemData = itemData;
        HandleSockets();
        AddStatDetails();
        UpdateContent();
    }

    protected override void Opening()
    {
        if (itemData is not { } item)
            return;
        salvageButton.Object.Active = !item.isEquipped;
        if (item.isEquipped)
            ((RectTransform)secureButton.Transform).AnchoredPosition = SalvageButtonPosition;
        else
            salvageButton.Click.Add(SalvageOnClick);
        secureButton.Click.Add(SecureButtonOnClick);
        equipButton.SetButtonOnClick(_ => EquipButtonOnClick());
        SecuredItem(item.isSecured || item.isSpecialItem);
        if (item.isSpecialItem)
            HideSalvage();
    }

    protected override void Grow()
    {
        ST.AudioManager.PlaySound("ItemPopUp");
        groupRect.TweenScale(groupRect.LocalScale, 0.35).From(groupRect.LocalScale * 1.075f).Ease(Ease.OutBack);
        glowBg.TweenAlpha(1, 0.75).From(0);
    }

    protected override void Closing()
    {
        Tweens.Stop(viewingItemContainer.Transform);
        Tweens.Stop(itemLevel.Transform);
        Tweens.Stop(glowBg);
        Tweens.Stop(glowBg.Transform);
    }

    /// <summary>Hides all buttons and uses their space for the stats. For items that don't belong to the player.</summary>
    public void SetReadOnly()
    {
        readOnly = true;
        foreach (var button in new[] { equipButton, upgradeButton, upgradeToMax })
        {
            button.SetButtonInteractivity(false);
            button.SetButtonVisibility(false);
            button.UnsubscribeCurrencyChange();
        }
        salvageButton.Interactable = secureButton.Interactable = false;
        HideSalvage();
        viewingItemContainer.ReadOnly();
        materialContainerRect.Object.Active = false;
        itemInStashText.Object.Active = false;
        moveToStashButton.SetButtonVisibility(false);
        PlaceStats(isRelic ? 440 : 450, isRelic ? 675 : 735);
        // Move the slider below the longer list of stats.
        xpSlider.Rect.AnchoredPosition = new(0, 46);
    }

    protected override void Frame()
    {
        if (isDone || readOnly || itemData is not { } item)
            return;
        if (!Inventory.GetInventory().Contains(item))
        {
            SetReadOnly();
            return;
        }
        if (HeroTab.IsOpenIn(HeroTab.ViewState.Forge))
            salvageButton.Object.Active = false;
        testItemIcon.Object.Active = item.isTestItem;
        timedItemIcon.Object.Active = expireText.Object.Active = item.isTimedItem;
        if (item.expirationDate is { } end)
            expireText.Text = ST.Text(
                "item_expire", ST.FormatSeconds((int)(end - ZavikTimeManager.ServerTime).TotalSeconds, includeWeek: false, includeSeconds: true));
    }

    private void CurrencyChanged(CurrencyType type, long before, long after)
    {
        if (type is < CurrencyType.SmallRiftXpGem or > CurrencyType.MassiveRiftXpGem)
            UpdateContent();
    }

    private void ItemExpired(QVInventory.QVItemData item)
    {
        if (item == itemData)
            Close();
    }

    private Vector2 SalvageButtonPosition => ((RectTransform)salvageButton.Transform).AnchoredPosition;

    private void HideSalvage() => salvageButton.Object.Active = secureButton.Object.Active = false;

    private void PlaceStats(float y, float height)
    {
        statContainerRect.AnchoredPosition = statContainerRect.AnchoredPosition with { Y = y };
        statContainerRect.Height = height;
    }
}
