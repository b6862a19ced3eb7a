using System.Numerics;

namespace Game;

/// <summary>
/// A slot for an item, currency, consumable, jewel, chest or reward. Fill it with one of the <c>SetData</c> methods or <see cref="SetEmpty"/>,
/// then adjust its appearance. Each of these methods only changes the parts that it needs.
/// </summary>
public partial class ItemContainer : Component
{
    private const TutorialTargetType Overlay = TutorialTargetType.RectTransformSSOverlay, CameraCanvas = TutorialTargetType.RectTransformSSCamera;

    public Image bg = null!;

    /// <summary>Background of the type icon.</summary>
    public Image circleBg = null!;

    public Image itemIcon = null!;
    public Image itemTypeIcon = null!;

    /// <summary>Covers rewards that are still locked.</summary>
    public Image? overlayBlack;

    /// <summary>Highlight around the slot. Green while the slot is selected.</summary>
    public Image? secureGlow;

    /// <summary>Padlock icon of secured items.</summary>
    public Image locked = null!;

    // The bar with the item's rank power.
    public Image fillBar = null!;
    public Image fillBarBg = null!;

    /// <summary>Shown instead of the bar if the rank power is at its maximum.</summary>
    public Image? fillbarFullRp;

    public Image testIcon = null!;
    public Image timerIcon = null!;

    /// <summary>For item caches, shows the type of item that they mostly contain.</summary>
    public Image? secondaryIcon;

    // Visual effects of high ranks.
    public SceneObject sparkleVfx = null!;
    public SceneObject lightSweepVfx = null!;

    public SceneObject redDot = null!;

    /// <summary>Unused. This class always hides it.</summary>
    public SceneObject? greenArrow;

    /// <summary>Dark background of the level and the bar. Hidden in compact slots.</summary>
    public Image? foot;

    public SceneObject newItemBadge = null!;
    public SceneObject sGradeIcon = null!;

    public Label levelText = null!;
    public Label quantityText = null!;

    /// <summary>Number that distinguishes ranks of the same color.</summary>
    public Label gradeText = null!;

    public Label? refineText;

    /// <summary>Shown if the item is equipped or in the stash.</summary>
    public Label stateText = null!;

    public Button button = null!;

    /// <summary>Opens the details if a click on the slot does something else.</summary>
    public Button? inspectButton;

    // Templates for parts that only some slots need.
    public JewelSocketDisplayerGroup? jewelSocketDisplayerGroupPrefab;
    public JewelSocketDisplayer? jewelSocketDisplayerPrefab;
    public Image relicBgPrefab = null!;
    public SceneObject? claimableItemVfxPrefab;
    public SceneObject? claimedGroup;
    public Label bottomTextPrefab = null!;

    // The slot's contents.
    [NotAuthored] public QVInventory.QVConsumableItemData? consumableData;
    [NotAuthored] public QVInventory.QVItemData? itemData;
    [NotAuthored] public SecureEnum<CurrencyType> currencyData = CurrencyType.None;

    /// <summary>Rank of a random item that hasn't been determined yet.</summary>
    [NotAuthored] public SecureEnum<ItemRank>? randomItemRank;

    [NotAuthored] public SecureLong currencyQuantity;
    [NotAuthored] public EquipmentSlot? emptySlot;

    /// <summary>Whether this is one of the hero's equipment slots.</summary>
    [NotAuthored] public bool isEquipmentSlot;

    [NotAuthored] public Image? relicBg;
    public Color emptySlotColorIconColor = new(0.33f, 0.37f, 0.41f);
    [NotAuthored] public Vector3 _initialScale = Vector3.One;
    [NotAuthored] public JewelSocketDisplayerGroup? activeJewelSocketDisplayerGroup;
    [NotAuthored] public JewelSocketDisplayer? activeJewelSocketDisplayer;

    /// <summary>Whether the item's details open on the overlay canvas.</summary>
    [NotAuthored] public bool opensOnOverlay;

    [NotAuthored] public SceneObject? claimableItemVfxInstance;
    [NotAuthored] public Label? bottomTextInstance;

    private Tween motion;

    /// <summary>Creates an empty slot.</summary>
    internal static ItemContainer AddTo(Transform parent) =>
        Templates.Get(ST.ContentManager.itemPresentationData.itemContainerPrefab.Key)!.Instantiate(parent).Get<ItemContainer>()!;

    /// <summary>Creates a slot with an item, or nothing if the item is null.</summary>
    internal static void AddTo(Transform parent, QVInventory.QVItemData? item)
    {
        if (item is not null)
            AddTo(parent).SetData(item);
    }

    /// <summary>Creates a compact slot with a reward that a run can give.</summary>
    internal static void AddTo(Transform parent, CurrencyType currency, int amount)
    {
        var slot = AddTo(parent);
        slot.SetData(currency, amount);
        slot.CompactModeQuantity(iconScale: 0.65f, iconY: -4, quantityFontSize: 34);
        slot.SetBottomCenterQuantityText(scaleMultiplier: 1.1f, fontSize: 34, addAnchorPosY: 6, hideQuantityIfOne: false);
    }

    /// <summary>Not used by the game: returns whether the slot contains no item, random item or currency. Ignores all other contents.</summary>
    public bool IsEmpty() => itemData is null && currencyData == CurrencyType.None && randomItemRank is null;

    public Button GetButton() => button;

    protected override void FirstFrame() => _initialScale = Transform.LocalScale;

    protected override void Activated()
    {
        ST.CurrencyManager.OrNull()?.OnCurrencyChange.While(this, OnCurrenciesUpdate);
        SaveManager.options.OnOptionsChanged.While(this, OnOptionsChanged);
    }

    /// <summary>Stops updating the slot when currencies or options change, until the slot is activated again.</summary>
    public void RemoveSubscriptions()
    {
        UnsubscribeCurrencies();
        SaveManager.options.OnOptionsChanged -= OnOptionsChanged;
    }

    private void UnsubscribeCurrencies() => ST.CurrencyManager.OrNull()?.OnCurrencyChange -= OnCurrenciesUpdate;

    private void OnCurrenciesUpdate(CurrencyType type, long before, long after)
    {
        if (itemData is { } item && (type == CurrencyType.Gold || type == GameProgressConfig.GetScrollTypeForItem(item.itemType)))
            ShouldShowBadges();
    }

    private void OnOptionsChanged()
    {
        if (!SaveManager.options.showItemDetailsOnIcons)
        {
            HideDetails();
            Show(refineText, false);
        }
        else if (itemData is { } item)
        {
            Show(fillBarBg, true);
            bool isFull = item.rankRoll >= FullRankRoll;
            Show(fillbarFullRp, isFull);
            Show(fillBar, !isFull);
            Show(refineText, true);
            stateText.Rect.AnchoredPosition = StateAboveBar;
        }
    }

    private static void Show(Component? part, bool isShown)
    {
        if (part is not null)
            part.Object.Active = isShown;
    }
}
