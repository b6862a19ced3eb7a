namespace Game;

/// <summary>
/// Lets the player choose an item for a jewel. At first, it lists the equipped items, or all items if only unequipped ones have a free socket.
/// </summary>
public class JewelEquipPopUp : Component
{
    public JewelEquipItemSelector jewelEquipItemSelector = null!;
    public Image containerBg = null!;
    public Image titleBg = null!;
    public Image glowBg = null!;
    public RectTransform itemsContainer = null!;
    public SceneObject emptyLine = null!;
    public GenericPopUpBehaviourScaleDown popUpBehaviour = null!;
    public OrderedDictionary<HeroTab.InventoryFilter, GenericButton> filterButtons = [];

    private readonly List<JewelEquipItemSelector> activeItemContainers = [];
    private JewelProgress? boundJewel;
    private HeroTab.InventoryFilter activeFilter;

    /// <summary>Sets the jewel and lists the items with sockets. Can be called only once.</summary>
    public void Bind(JewelProgress jewelProgress)
    {
        if (boundJewel is not null)
        {
            Log.Error("JewelEquipPopUp: Already bound to a jewel.");
            return;
        }
        boundJewel = jewelProgress;
        var color = JewelFeatureSettings.GetJewelTierColor(jewelProgress.rank);
        glowBg.Color = color.Alpha(0.35f);
        titleBg.Color = color.Brightness(0.9f).Alpha();
        containerBg.Color = color.Alpha();
        foreach (var item in ST.GameplayManager.player.inventory.GetInventory())
        {
            if (JewelFeatureSettings.GetSocketCount(item) < 1)
                continue;
            var row = jewelEquipItemSelector.Instantiate(itemsContainer);
            row.Bind(item, jewelProgress.rank, jewelProgress.family, popUpBehaviour);
            activeItemContainers.Add(row);
        }
        foreach (var (filter, button) in filterButtons)
            button.SetButtonOnClick(_ => UpdateFilter(filter));
        var withFreeSocket = activeItemContainers.Select(static row => row.GetItemContainer().itemData!)
            .Where(static item => (item.jewels?.Count ?? 0) < JewelFeatureSettings.GetSocketCount(item)).ToList();
        bool showsAll = withFreeSocket.Count > 0 && !withFreeSocket.Exists(static item => item.isEquipped);
        UpdateFilter(showsAll ? HeroTab.InventoryFilter.All : HeroTab.InventoryFilter.Equipped);
    }

    protected override void Activated()
    {
        ST.GameplayManager.OnItemChanged.While(this, ItemChanged);
        ST.Hero?.inventory.OnItemRemoved.While(this, RemoveRow);
    }

    // The player can open an item in the list, and upgrade or unequip it there.
    private void ItemChanged(QVInventory.QVItemData item)
    {
        activeItemContainers.ForEach(static row => row.Show(row.GetItemContainer().itemData!));
        UpdateFilter(activeFilter);
    }

    private void RemoveRow(QVInventory.QVItemData item)
    {
        if (activeItemContainers.Find(row => row.GetItemContainer().itemData == item) is not { } removed)
            return;
        activeItemContainers.Remove(removed);
        removed.Object.Destroy();
        UpdateEmptyLine();
    }

    public void UpdateFilter(HeroTab.InventoryFilter filter)
    {
        activeFilter = filter;
        foreach (var (key, button) in filterButtons)
            button.SetButtonGenericType(key == filter ? ButtonGenericTypes.Neutral : ButtonGenericTypes.Default);
        foreach (var row in activeItemContainers)
            if (row.GetItemContainer().itemData is { } item)
                row.Object.Active = filter switch
                {
                    HeroTab.InventoryFilter.All => true,
                    HeroTab.InventoryFilter.Weapons => item.itemType == ItemGreaterType.Weapon,
                    HeroTab.InventoryFilter.Armors => item.itemType == ItemGreaterType.Armor,
                    HeroTab.InventoryFilter.Jewelry => item.itemType == ItemGreaterType.Jewelry,
                    HeroTab.InventoryFilter.Equipped => item.isEquipped,
                    _ => row.Object.Active,
                };
        UpdateEmptyLine();
    }

    private void UpdateEmptyLine() => emptyLine.Active = !activeItemContainers.Exists(static row => row.Object.Active);
}
