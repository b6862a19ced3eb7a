namespace Game;

/// <summary>The window in which the player chooses items from an item cache.</summary>
public class ItemCacheController : Component
{
    private const int MaxLevelForEquipping = 60;
    private const int Columns = 3, DefaultRows = 2;
    private const float RowHeight = 220;

    public GenericPopUpBehaviour popUp = null!;
    public RectTransform itemsGrid = null!;

    /// <summary>Has space for two rows of items, and grows if there are more.</summary>
    public RectTransform window = null!;

    public Button selectButton = null!;
    public Label selectText = null!;
    public Label descriptionText = null!;
    public Label rankTitleText = null!;
    public Label titleText = null!;

    // These images have the color of the cache's rank.
    public Image glow = null!;
    public Image titleBg = null!;
    public Image rankTitleBg = null!;

    /// <summary>Icon of the most common item type in the cache.</summary>
    public Image secondaryIcon = null!;

    [NotAuthored] public ItemCacheContent? itemCacheContent;

    /// <summary>IDs of the selected items, in the order in which the player has selected them.</summary>
    [NotAuthored] public List<int> selectedItemIds = [];

    [NotAuthored] public Action? onSelected;
    [NotAuthored] public Action? onClosed;
    [NotAuthored] public bool claimed;
    [NotAuthored] public ItemContainer? lastSelectedContainer;

    protected override void Created()
    {
        selectButton.Click.Add(OnSelectButtonClicked);
        selectButton.Interactable = false;
        popUp.OnClose += OnClosed;
    }

    public void Setup(ItemCacheContent? itemCacheContent, Action? onSelected, Action? onClose)
    {
        if (itemCacheContent is null)
        {
            popUp.Close();
            return;
        }
        this.itemCacheContent = itemCacheContent;
        this.onSelected = onSelected;
        onClosed = onClose;
        var content = ST.ContentManager;
        var type = ContentDatabase.GetCacheContentType(itemCacheContent);
        var color = content.GetItemGradePresentationData(itemCacheContent.cacheRank).color;
        secondaryIcon.Sprite = content.GetItemTypePresentationData(type).icon;
        titleText.Text = $"{ST.Text("item_cache")} ({ContentDatabase.GetItemTypeName(type)})";
        rankTitleText.Text = content.GetItemRankName(itemCacheContent.cacheRank);
        titleBg.Color = color.Brightness(0.9f);
        glow.Color = color;
        rankTitleBg.Color = color.Brightness(1.1f);
        descriptionText.Text = ST.Text("item_cache_select", itemCacheContent.maxItemsCanSelect.Value);

        window.Height += RowHeight * Math.Max(0, (itemCacheContent.itemIds.Count + Columns - 1) / Columns - DefaultRows);
        foreach (int id in itemCacheContent.itemIds)
            if (CreateItem(itemCacheContent, id) is { } item)
            {
                var slot = ItemContainer.AddTo(itemsGrid);
                slot.SetData(item);
                slot.RemoveSubscriptions();
                slot.RemoveOnClick();
                slot.button.Click.Add(() => OnItemClicked(slot));
                slot.button.IsToggle = true;
                slot.opensOnOverlay = true;
                slot.EnableInspectButton();
            }
    }

    /// <summary>Selects or deselects an item. If the maximum number of items is already selected, the new one replaces the last selected one.</summary>
    public void OnItemClicked(ItemContainer container)
    {
        if (container.itemData is not { } item || itemCacheContent is not { } cache)
            return;
        if (selectedItemIds.Remove(item.itemId))
            container.SelectedForInteraction(false);
        else
        {
            if (selectedItemIds.Count >= cache.maxItemsCanSelect && lastSelectedContainer?.itemData is { } last)
            {
                lastSelectedContainer.SelectedForInteraction(false);
                selectedItemIds.Remove(last.itemId);
            }
            selectedItemIds.Add(item.itemId);
            container.SelectedForInteraction(true);
            lastSelectedContainer = container;
        }
        ST.AudioManager.PlaySound("ClickSound", isForced: true);
        selectButton.Interactable = selectedItemIds.Count == cache.maxItemsCanSelect;
        selectText.Text = ST.Text(selectButton.Interactable && ShouldEquip(item) ? "claim_and_equip" : "claim");
        descriptionText.Text = selectedItemIds.Count > 0 ? Describe(cache, selectedItemIds[^1]) : ST.Text("item_cache_select", cache.maxItemsCanSelect.Value);
    }

    /// <summary>Returns an item's name, followed by how a weapon attacks or which bonuses another item has. Beginners can't tell this from the icon.</summary>
    private static string Describe(ItemCacheContent cache, int id)
    {
        string details = ST.ContentManager.GetItemPrefab(id)?.Get<QVItem>() switch
        {
            QVWeapon weapon => ST.Text($"{weapon.data.masteryType}_Way"),
            { } other => string.Join(", ", other.GetBonusStats(cache.cacheRank, cache.cacheQuality, cache.cacheItemLevel).Take(2)
                .Select(static bonus => ContentDatabase.GetFormattedStatBonusText(bonus.stat, bonus.amount, includeIcon: false))),
            null => "",
        };
        return $"<b>{ContentDatabase.GetItemName(id)}</b>  {details}".TrimEnd();
    }

    public void OnSelectButtonClicked()
    {
        if (claimed || itemCacheContent is not { } cache)
            return;
        if (selectedItemIds.Count == 0)
        {
            ST.UIManager.ShowError(ST.Text("select_an_item"));
            return;
        }
        var rewards = new RewardCollection();
        foreach (int id in selectedItemIds)
        {
            if (CreateItem(cache, id) is not { } item)
                continue;
            item.isSecured = cache.itemsExpiresAfterDays is null;
            rewards.Grant(item, ShouldEquip(item));
        }
        claimed = true;
        onSelected?.Invoke();
        ST.UIManager.RewardsClaimed(rewards);
        popUp.Close();
    }

    public void OnClosed()
    {
        if (!claimed)
            onClosed?.Invoke();
    }

    /// <summary>Returns whether the hero immediately equips a chosen item, to help beginners. Weapons must have a higher rank than the equipped one.</summary>
    private static bool ShouldEquip(QVInventory.QVItemData item)
    {
        var hub = ST.GameplayManager;
        if (hub.playerLevelController.playerLevel > MaxLevelForEquipping)
            return false;
        return item.itemType != ItemGreaterType.Weapon
            || hub.player.inventory.GetActiveEquipment().GetValueOrDefault(EquipmentSlot.Weapon) is not { } equipped
            || equipped.itemGrade.Value < item.itemGrade.Value;
    }

    private static QVInventory.QVItemData? CreateItem(ItemCacheContent cache, int id)
    {
        var item = ContentDatabase.CreateItemData(id, cache.cacheRank, cache.cacheItemLevel, cache.cacheQuality, 0, cache.cacheRankPower);
        if (item is not null && cache.itemsExpiresAfterDays is { } days)
            item.expirationDate = ZavikTimeManager.ServerTime.AddDays(days);
        return item;
    }
}
