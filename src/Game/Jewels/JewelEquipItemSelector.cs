namespace Game;

/// <summary>An item with its sockets. A click on a socket puts the chosen jewel into the item.</summary>
public class JewelEquipItemSelector : Component
{
    public ItemContainer itemContainer = null!;
    public RectTransform jewelSocketDisplayerContainer = null!;
    public JewelSocketDisplayer jewelSocketDisplayerPrefab = null!;

    public ItemContainer GetItemContainer() => itemContainer;

    public void Bind(QVInventory.QVItemData itemData, ItemRank jewelRank, JewelFamily jewelFamily, GenericPopUpBehaviourScaleDown parentPopUp)
    {
        Show(itemData);
        int count = itemData.jewels?.Count ?? 0;
        for (int i = 0; i < Math.Max(count, JewelFeatureSettings.GetSocketCount(itemData)); i++)
        {
            var socket = jewelSocketDisplayerPrefab.Instantiate(jewelSocketDisplayerContainer);
            if (i < count)
                socket.SetJewel(itemData.jewels![i].rank, itemData.jewels[i].family, enlargeIcon: false);
            else
                socket.SetEmpty();
            socket.button.Object.Active = true;
            socket.button.Click.Add(() => OnEquipClick(itemData, jewelRank, jewelFamily, parentPopUp));
        }
    }

    /// <summary>Shows the item's current level, and whether it is equipped.</summary>
    public void Show(QVInventory.QVItemData itemData)
    {
        itemContainer.SetData(itemData, ignoreJewelSockets: false);
        itemContainer.opensOnOverlay = true;
        itemContainer.HideBadges();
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
