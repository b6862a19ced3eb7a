namespace Game;

/// <summary>Lists the packs of an extra shop, in a separate window or as part of another one.</summary>
public class ExtraShopDisplayer : Component
{
    public ExtraShopPackListItem extraShopPackListItemPrefab = null!;
    public RectTransform shopPackListItemContainer = null!;
    public Image[] shopIconImages = [];

    [NotAuthored] public ExtraShopType? shopId;
    private readonly List<ExtraShopPackListItem> extraShopPackListItems = [];

    protected override void Activated() => ZavikIAPManager.OnAnyPurchaseComplete.While(this, UpdateSelf);

    /// <summary>Creates the packs. Further calls do nothing, so this can be called whenever the list is shown.</summary>
    public void SetUp(ExtraShopType setShopId)
    {
        if (shopId is not null)
            return;
        shopId = setShopId;
        shopPackListItemContainer.DestroyAllChildren();
        foreach (var pack in ST.GameplayManager.extraShopController.GetExtraShopData(setShopId)?.extraShopPackItems ?? [])
        {
            var row = extraShopPackListItemPrefab.Instantiate(shopPackListItemContainer);
            row.SetUp(pack, setShopId);
            extraShopPackListItems.Add(row);
        }
        foreach (var image in shopIconImages)
            ST.UIManager.SetSpriteAsync(image, setShopId.ToString());
        this.WhenDayBegins(UpdateSelf);
    }

    public void UpdateSelf()
    {
        if (shopId is null)
            Log.Error("Shop ID is not set. Please call SetUp() before updating.");
        else if (extraShopPackListItems.Count == 0)
            Log.Warning("No extra shop pack items found. Ensure SetUp() was called with a valid shop ID.");
        foreach (var row in extraShopPackListItems)
            row.UpdateSelf();
    }
}
