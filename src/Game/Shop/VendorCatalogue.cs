using static Game.GameProgressConfig.ShopSettings;

namespace Game;

/// <summary>What a vendor sells. Each record is named after its <see cref="VendorType"/>.</summary>
[DataFolder("vendors")]
public sealed class VendorWares : DataAsset
{
    /// <summary>NPC whose name is the window's title. If this is null, <see cref="titleKey"/> is used.</summary>
    public WorldNpcType? npc;
    public string titleKey = "";

    /// <summary>Currency for all wares that don't specify a different one.</summary>
    public CurrencyType coin;

    /// <summary>Currencies for which the window shows the player's amount.</summary>
    public List<CurrencyType> counters = [];

    /// <summary>Wares in display order. An empty entry makes the next one start a new row.</summary>
    public List<VendorWare> wares = [];
}

/// <summary>
/// A currency, an item, a mount or a costume. If the amount or the price of a currency is 0, it is calculated from the exchange rate.
/// </summary>
public sealed class VendorWare
{
    public CurrencyType gives;
    public int amount = 1;
    public CurrencyType coin;
    public int price;

    /// <summary>Identifies the counter of today's purchases in the save, or null if there is no limit.</summary>
    public LimitedUseageContent? limit;
    public int perDay;

    /// <summary>Required guild level, or -1 if there is none.</summary>
    public int guildLevel = -1;

    public ItemDatabase.ItemDatabaseEntry? item;
    public ItemRank rank;
    public ItemRefinementQuality quality = ItemRefinementQuality.Normal;

    /// <summary>
    /// Power (within its rank) of the item that the offer shows, or null to show none. The purchased item always gets a random power. If this is set, the item
    /// is only offered to players who don't have it.
    /// </summary>
    public float? rankPower;

    // Only offered to players who don't own them.
    public MountType? mount;
    public Costumes? costume;

    public bool IsEmpty => gives == CurrencyType.None && item is null && mount is null && costume is null;
}

/// <summary>Fills a vendor's window with wares.</summary>
internal static class VendorCatalogue
{
    public static void Fill(ShopVendorController window, VendorType vendor)
    {
        if (Data.Get<VendorWares>(vendor.ToString()) is not { } record)
            throw new ArgumentOutOfRangeException(nameof(vendor), vendor, null);
        window.Title.Text = record.npc is { } npc ? ST.ContentManager.GetNpcTitle(npc) : ST.Text(record.titleKey);
        var guild = ST.GameplayManager.guildController.GetPlayerGuildData();
        if (vendor == VendorType.ClanShop)
            window.Title.Text = $"{RichText.Literal(guild?.GuildName ?? "")} - {window.Title.Text}";

        var progress = ST.SaveManager.playerProgressData;
        foreach (var ware in record.wares)
            if (ware.limit is { } counter)
                progress.AddOrUpdateLimit(counter, ware.perDay, ResetType.IntervalInDailyMidnight, 0, 1);
        foreach (var ware in record.wares)
            Offer(window, ware, ware.coin == CurrencyType.None ? record.coin : ware.coin, (int)(guild?.GuildProgress.Level ?? 0));

        if (vendor == VendorType.RelicVendor)
        {
            window.ShowSlotsHideRest(6);
            window.SetCloseOnPurchase(true);
            // Make room for three rows.
            window.SetPosAndHeight(0, 930);
            window.SetForBrokenRelicVendor();
        }
        window.SetPlayerCurrency([.. record.counters]);
    }

    private static void Offer(ShopVendorController window, VendorWare ware, CurrencyType coin, int guildLevel)
    {
        if (ware.IsEmpty)
            window.AddEmptyItem();
        else if (ware.item is { } item)
            OfferItem(window, ware, item.id, coin);
        else if (ware.mount is { } mount)
            OfferOnce(ConsumableItemType.Mount, (int)mount, ST.SaveManager.playerProgressData.mountData.IsMountUnlocked(mount));
        else if (ware.costume is { } costume)
            OfferOnce(ConsumableItemType.Costume, (int)costume, ST.SaveManager.playerAccountData.ownedCostumes.Contains(costume));
        else
        {
            int amount = ware.amount > 0 ? ware.amount : CurrencyConverter.GenericConversion(coin, ware.gives, ware.price);
            int price = ware.price > 0 ? ware.price : CurrencyConverter.GenericConversion(ware.gives, coin, ware.amount);
            window.AddItem(ware.gives, amount, coin, price, ware.limit, ware.guildLevel, guildLevel);
        }

        void OfferOnce(ConsumableItemType type, int id, bool isOwned)
        {
            if (!isOwned && !ST.SaveManager.playerProgressData.consumableInventoryData.Any(owned => owned.consumableType == type && owned.itemId == id))
                window.AddItem(new QVInventory.QVConsumableItemData(type, id), coin, ware.price);
        }
    }

    private static void OfferItem(ShopVendorController window, VendorWare ware, int id, CurrencyType coin)
    {
        bool isSoldOnce = ware.rankPower is not null;
        if (isSoldOnce && ST.GameplayManager.player.inventory.GetInventory().Any(owned => owned.itemId == id))
            return;
        if (ContentDatabase.CreateItemData(id, ware.rank, 1, ware.quality, 0, ware.rankPower ?? -1, isSpecialItem: isSoldOnce) is { } itemData)
            window.AddItem(itemData, coin, ware.price, !isSoldOnce);
    }
}
