using static Game.GameProgressConfig.ShopSettings;

namespace Game;

/// <summary>What a vendor sells; the record's key is his <see cref="VendorType"/>.</summary>
[DataFolder("vendors")]
public sealed class VendorWares : DataAsset
{
    /// <summary>Whose name stands above his window; without one the text does.</summary>
    public WorldNpcType? npc;
    public string titleKey = "";

    /// <summary>What he takes for wares that say nothing else.</summary>
    public CurrencyType coin;

    /// <summary>Currencies whose amounts are shown below the wares.</summary>
    public List<CurrencyType> counters = [];

    /// <summary>After an empty one the next begins a row.</summary>
    public List<VendorWare> wares = [];
}

/// <summary>A currency, an item, a mount or a costume. Of an amount and a price one may be missing: it follows the exchange rate.</summary>
public sealed class VendorWare
{
    public CurrencyType gives;
    public int amount = 1;
    public CurrencyType coin;
    public int price;

    /// <summary>Counts the purchases of a day.</summary>
    public LimitedUseageContent? limit;
    public int perDay;

    /// <summary>That the player's guild needs; -1 for none.</summary>
    public int guildLevel = -1;

    public ItemDatabase.ItemDatabaseEntry? item;
    public ItemRank rank;
    public ItemRefinementQuality quality = ItemRefinementQuality.Normal;

    /// <summary>One that is always the same, and that nobody needs twice; else the buyer gets a roll of his own.</summary>
    public float? rankPower;

    // Sold once.
    public MountType? mount;
    public Costumes? costume;

    public bool IsEmpty => gives == CurrencyType.None && item is null && mount is null && costume is null;
}

/// <summary>Lays a vendor's wares out in his window.</summary>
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
            // Room for the three rows.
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
        bool isAlwaysTheSame = ware.rankPower is not null;
        if (isAlwaysTheSame && ST.GameplayManager.player.inventory.GetInventory().Any(owned => owned.itemId == id))
            return;
        if (ContentDatabase.CreateItemData(id, ware.rank, 1, ware.quality, 0, ware.rankPower ?? -1, isSpecialItem: isAlwaysTheSame) is { } made)
            window.AddItem(made, coin, ware.price, !isAlwaysTheSame);
    }
}
