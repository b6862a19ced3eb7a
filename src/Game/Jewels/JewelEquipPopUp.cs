namespace Game;

/// <summary>Puts a jewel into a socket: every item that has one, those that are worn first.</summary>
public partial class JewelEquipPopUp : Component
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

    /// <summary>Once.</summary>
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
            button.SetButtonOnClick(_ =>
            {
                ST.AudioManager.PlaySound("ClickSound", isForced: true);
                UpdateFilter(filter);
            });
        UpdateFilter(HeroTab.InventoryFilter.Equipped);
    }

    public void UpdateFilter(HeroTab.InventoryFilter filter)
    {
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
        emptyLine.Active = !activeItemContainers.Exists(row => row.Object.Active);
    }
}

/// <summary>An item and its sockets; a touch of any socket sets the jewel.</summary>
public partial class JewelEquipItemSelector : Component
{
    public ItemContainer itemContainer = null!;
    public RectTransform jewelSocketDisplayerContainer = null!;
    public JewelSocketDisplayer jewelSocketDisplayerPrefab = null!;

    public ItemContainer GetItemContainer() => itemContainer;

    public void Bind(QVInventory.QVItemData itemData, ItemRank jewelRank, JewelFamily jewelFamily, GenericPopUpBehaviourScaleDown parentPopUp)
    {
        itemContainer.SetData(itemData, ignoreJewelSockets: false);
        itemContainer.opensOnOverlay = true;
        itemContainer.HideBadges();
        int held = itemData.jewels?.Count ?? 0;
        for (int i = 0; i < Math.Max(held, JewelFeatureSettings.GetSocketCount(itemData)); i++)
        {
            var socket = jewelSocketDisplayerPrefab.Instantiate(jewelSocketDisplayerContainer);
            if (i < held)
                socket.SetJewel(itemData.jewels![i].rank, itemData.jewels[i].family, enlargeIcon: false);
            else
                socket.SetEmpty();
            socket.button.Object.Active = true;
            socket.button.Click.Add(() => OnEquipClick(itemData, jewelRank, jewelFamily, parentPopUp));
        }
    }

    public void OnEquipClick(QVInventory.QVItemData itemData, ItemRank jewelRank, JewelFamily jewelFamily, GenericPopUpBehaviourScaleDown parentPopUp)
    {
        if (jewelRank >= ItemRank.Eternal && itemData.isEquipped && PerfectJewelsIn(itemData) == 0
            && ST.GameplayManager.player.inventory.activeEquipment.Values.Sum(PerfectJewelsIn) >= JewelFeatureSettings.maxUniqueJewels)
        {
            ST.UIManager.AddNotification(ST.Text("perfect_jewel_limit", JewelFeatureSettings.maxUniqueJewels), NotificationType.System);
            return;
        }
        ST.AudioManager.PlaySound("JewelEquip", isForced: true);
        ST.SaveManager.playerProgressData.jewelsData.EquipJewel(itemData, new() { rank = jewelRank, family = jewelFamily });
        parentPopUp.Close();
    }

    private static int PerfectJewelsIn(QVInventory.QVItemData? item) => item?.jewels?.Count(static jewel => jewel.rank >= ItemRank.Eternal) ?? 0;
}
