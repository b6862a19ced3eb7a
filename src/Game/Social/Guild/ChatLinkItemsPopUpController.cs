namespace Game;

/// <summary>Lets the player choose items to show in the guild chat.</summary>
public class ChatLinkItemsPopUpController : Component
{
    private const int maxItems = 15;

    public GenericPopUpBehaviour popUp = null!;
    public RectTransform itemsGrid = null!;
    public Button linkButton = null!;
    public ItemContainer itemContainerPrefab = null!;
    public SceneObject emptyText = null!;

    [NotAuthored] public GuildChatPanelController chatPanelController = null!;

    private readonly List<QVInventory.QVItemData> selectedItems = [];

    protected override void Created() => linkButton.Click.Add(OnLinkButtonClicked);

    protected override void FirstFrame()
    {
        foreach (var item in ST.GameplayManager.player.inventory.GetInventory())
        {
            if (item is null || item.isTestItem || item.expirationDate is not null)
                continue;
            var slot = itemContainerPrefab.Instantiate(itemsGrid);
            slot.SetData(item);
            slot.RemoveSubscriptions();
            slot.OverrideRedBadge(false);
            slot.RemoveOnClick();
            slot.GetButton().Click.Add(() => OnItemClicked(slot));
            emptyText.Active = false;
        }
    }

    public void OnItemClicked(ItemContainer itemContainer)
    {
        if (itemContainer.itemData is not { } item)
            return;
        if (selectedItems.Remove(item))
            itemContainer.SelectedForInteraction(false);
        else if (selectedItems.Count >= maxItems)
            ST.UIManager.ShowError(ST.Text("chat_link_limit", maxItems));
        else
        {
            selectedItems.Add(item);
            itemContainer.SelectedForInteraction(true);
        }
    }

    public void OnLinkButtonClicked()
    {
        chatPanelController.LinkItems(selectedItems);
        popUp.Close();
    }
}
