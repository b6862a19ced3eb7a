using System.Numerics;

namespace Game;

/// <summary>
/// The one slot for items, currencies, consumables, jewels, chests and rewards. A screen fills it with one of its <c>SetData</c>
/// operations or <see cref="SetEmpty"/>, then changes its looks. Each filling touches only the parts that it names.
/// </summary>
public partial class ItemContainer : Component
{
    private const TutorialTargetType Flat = TutorialTargetType.RectTransformSSOverlay, Deep = TutorialTargetType.RectTransformSSCamera;

    // The slot and its pictures.
    public Image bg = null!;

    /// <summary>Behind the type's icon.</summary>
    public Image circleBg = null!;

    public Image itemIcon = null!;
    public Image itemTypeIcon = null!;

    /// <summary>Covers rewards that are not open yet.</summary>
    public Image? overlayBlack;

    /// <summary>Around the slot; green while it is chosen.</summary>
    public Image? secureGlow;

    /// <summary>The padlock of secured items.</summary>
    public Image locked = null!;

    // The item's power within its rank.
    public Image fillBar = null!;
    public Image fillBarBg = null!;

    /// <summary>In place of the bar when nothing is left to gain.</summary>
    public Image? fillbarFullRp;

    public Image testIcon = null!;
    public Image timerIcon = null!;

    /// <summary>What a cache holds most of.</summary>
    public Image? secondaryIcon;

    // High ranks.
    public SceneObject sparkleVfx = null!;
    public SceneObject lightSweepVfx = null!;

    public SceneObject redDot = null!;

    /// <summary>Only ever hidden from here.</summary>
    public SceneObject? greenArrow;

    /// <summary>Dark ground below level and bar; small slots have neither.</summary>
    public Image? foot;

    public SceneObject newItemBadge = null!;
    public SceneObject sGradeIcon = null!;

    // Texts.
    public Label levelText = null!;
    public Label quantityText = null!;

    /// <summary>Tells apart ranks that share a colour.</summary>
    public Label gradeText = null!;

    public Label? refineText;

    /// <summary>Worn, or in the stash.</summary>
    public Label stateText = null!;

    public Button button = null!;

    /// <summary>Opens the details where the slot itself does something else.</summary>
    public Button? inspectButton;

    // Made when they are needed.
    public JewelSocketDisplayerGroup? jewelSocketDisplayerGroupPrefab;
    public JewelSocketDisplayer? jewelSocketDisplayerPrefab;
    public Image relicBgPrefab = null!;
    public SceneObject? claimableItemVfxPrefab;
    public SceneObject? claimedGroup;
    public Label bottomTextPrefab = null!;

    // What is shown.
    [NotAuthored] public QVInventory.QVConsumableItemData? consumableData;
    [NotAuthored] public QVInventory.QVItemData? itemData;
    [NotAuthored] public SecureEnum<CurrencyType> currencyData = CurrencyType.None;

    /// <summary>The rank of an item that has not been drawn yet.</summary>
    [NotAuthored] public SecureEnum<ItemRank>? randomItemRank;

    [NotAuthored] public SecureLong currencyQuantity;
    [NotAuthored] public EquipmentSlot? emptySlot;

    /// <summary>A place of the equipment, not of a bag.</summary>
    [NotAuthored] public bool isEquipmentSlot;

    [NotAuthored] public Image? relicBg;
    public Color emptySlotColorIconColor = new(0.33f, 0.37f, 0.41f);
    [NotAuthored] public Vector3 _initialScale = Vector3.One;
    [NotAuthored] public JewelSocketDisplayerGroup? activeJewelSocketDisplayerGroup;
    [NotAuthored] public JewelSocketDisplayer? activeJewelSocketDisplayer;

    /// <summary>The details open over everything.</summary>
    [NotAuthored] public bool opensOnOverlay;

    [NotAuthored] public SceneObject? claimableItemVfxInstance;
    [NotAuthored] public Label? bottomTextInstance;

    private Tween motion;

    /// <summary>A new slot in a row or grid.</summary>
    internal static ItemContainer AddTo(Transform parent) =>
        Templates.Get(ST.ContentManager.itemPresentationData.itemContainerPrefab.Key)!.Instantiate(parent).Get<ItemContainer>()!;

    /// <summary>One with an item to look at.</summary>
    internal static void AddTo(Transform parent, QVInventory.QVItemData? item)
    {
        if (item is null)
            return;
        var slot = AddTo(parent);
        slot.SetData(item);
        slot.HideBadges();
    }

    /// <summary>A small one with what a run can bring.</summary>
    internal static void AddTo(Transform parent, CurrencyType currency, int amount)
    {
        var slot = AddTo(parent);
        slot.SetData(currency, amount);
        slot.CompactModeQuantity(0.95f, -4, 34);
        slot.SetBottomCenterQuantityText(1.1f, 34, 6, false);
        slot.HideBadges();
    }

    /// <summary>Neither an item nor a currency nor a random one; what else is shown counts as nothing.</summary>
    public bool IsEmpty() => itemData is null && currencyData == CurrencyType.None && randomItemRank is null;

    public Button GetButton() => button;

    protected override void Started() => _initialScale = Transform.LocalScale;

    protected override void Activated()
    {
        if (ST.CurrencyManager is { } wallet)
            wallet.OnCurrencyChange += OnCurrenciesUpdate;
        SaveManager.options.OnOptionsChanged += OnOptionsChanged;
    }

    protected override void Deactivated() => RemoveSubscriptions();

    /// <summary>Stops following the wallet and the options until it is shown anew.</summary>
    public void RemoveSubscriptions()
    {
        IgnoreCurrencies();
        SaveManager.options.OnOptionsChanged -= OnOptionsChanged;
    }

    private void IgnoreCurrencies()
    {
        if (ST.CurrencyManager is { } wallet)
            wallet.OnCurrencyChange -= OnCurrenciesUpdate;
    }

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
