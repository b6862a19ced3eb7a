using static Game.GameProgressConfig.ShopSettings;
using static Protocol.CurrencyType;

namespace Game;

/// <summary>What each vendor sells, in the order of his window.</summary>
internal static class VendorCatalogue
{
    private static readonly int[] Pets = [68, 69, 70, 71, 72, 73, 74, 87, 104], Relics = [98, 99, 100, 101];

    public static void Fill(ShopVendorController window, VendorType vendor)
    {
        window.Title.Text = TitleOf(vendor);
        switch (vendor)
        {
            case VendorType.ForgingMaterialExchange:
                CurrencyType[] materials = [DivineEssence, CelestialSigil, EternalSphere];
                foreach (var material in materials)
                    window.AddItem(material, 1, ForgingDust, CurrencyConverter.GenericConversion(material, ForgingDust, 1));
                window.AddEmptyItem();
                foreach (var material in materials)
                    window.AddItem(ForgingDust, CurrencyConverter.GenericConversion(material, ForgingDust, 1), material, 1);
                window.SetPlayerCurrency(ForgingDust, DivineEssence, CelestialSigil, EternalSphere);
                break;

            case VendorType.RefiningMaterialExchange:
                Upwards(PowerCore, WeakCatalyst, NormalCatalyst, SuperiorCatalyst, ExceptionalCatalyst);
                window.AddEmptyItem();
                window.AddEmptyItem();
                Upwards(PowerCore, LesserLuckShard, GreaterLuckShard, UltimateLuckShard);
                window.SetPlayerCurrency(PowerCore, WeakCatalyst, NormalCatalyst, SuperiorCatalyst, ExceptionalCatalyst);
                break;

            case VendorType.ClanShop:
                FillGuildShop(window);
                break;

            case VendorType.MiningVendor:
                window.AddItem(Gold, 10_000, Stone, 10);
                window.AddEmptyItem();
                window.AddItem(UltimateLuckShard, 1, Stone, 5_000);
                window.AddItem(SuperiorCatalyst, 1, Stone, 2_500);
                window.SetPlayerCurrency(Stone);
                break;

            case VendorType.LoggingVendor:
                CurrencyType[] woods = [Oak, Willow, Yew, Magic, Elder];
                window.AddItem(Gold, 10_000, Oak, 10);
                window.AddEmptyItem();
                for (int i = 1; i < woods.Length; i++)
                    window.AddItem(woods[i], 1, woods[i - 1], 10);
                window.AddEmptyItem();
                window.AddEmptyItem();
                for (int i = woods.Length - 1; i > 0; i--)
                    window.AddItem(woods[i - 1], 2, woods[i], 1);
                window.SetPlayerCurrency([Gold, .. woods]);
                break;

            case VendorType.FishingVendor:
                CurrencyType[] fish = [Minnow, Glintscale, Shadowfin, ThunderCarp, CelestialKoi];
                int[] gold = [5_000, 40_000, 320_000, 2_500_000, 20_000_000];
                for (int i = 0; i < fish.Length; i++)
                {
                    window.AddItem(Gold, gold[i], fish[i], 1);
                    if (i < fish.Length - 1)
                        window.AddItem(fish[i + 1], 1, fish[i], 10);
                }
                window.AddItem(BeastSoul, 1, CelestialKoi, 1);
                window.SetPlayerCurrency(fish);
                break;

            case VendorType.PetVendor:
                foreach (int id in Pets)
                    if (ContentDatabase.CreateItemData(id, ItemRank.Epic, 1, ItemRefinementQuality.Poor) is { } pet)
                        window.AddItem(pet, PetCharm, 1, true);
                window.SetPlayerCurrency(PetCharm);
                break;

            case VendorType.AugmentationVendor:
                window.AddItem(AugmentStone, 1, AugmentShard, 100);
                window.AddItem(ProtectionSigil, 1, Gem, 2_500);
                window.SetPlayerCurrency(AugmentStone, AugmentShard, ProtectionSigil, Gold);
                break;

            case VendorType.LeaderboardMedalShop:
                Sell(LeaderboardMedal, (AugmentStone, 1, 1_500), (BeastSoul, 1, 600), (TransfusionCore, 1, 3_000), (LegendaryTreasureKey, 1, 500));
                window.AddEmptyItem();
                window.AddEmptyItem();
                SellMount(MountType.ImperialWyrm, LeaderboardMedal, 60_000);
                SellMount(MountType.BoneRaptor, LeaderboardMedal, 40_000);
                foreach (var costume in new[] { Costumes.Devil, Costumes.Angel })
                    SellOnce(ConsumableItemType.Costume, (int)costume, ST.SaveManager.playerAccountData.ownedCostumes.Contains(costume), LeaderboardMedal, 10_000);
                window.SetPlayerCurrency(LeaderboardMedal);
                break;

            case VendorType.LoyaltyVendor:
                Sell(
                    LoyaltyPoint, (WeaponUpgradeScroll, 100, 600), (ArmorUpgradeScroll, 100, 200), (TrinketUpgradeScroll, 100, 400),
                    (JewelryUpgradeScroll, 100, 200), (FollowerUpgradeScroll, 100, 400), (Gold, 100_000, 200), (RareTreasureKey, 1, 500),
                    (EpicTreasureKey, 1, 1_500), (LegendaryTreasureKey, 1, 5_000), (BeastSoul, 1, 8_000), (TransfusionCore, 1, 15_000));
                SellMount(MountType.Goat, LoyaltyPoint, 100_000);
                window.SetPlayerCurrency(LoyaltyPoint);
                break;

            case VendorType.RelicVendor:
                var owned = ST.GameplayManager.player.inventory.GetInventory();
                foreach (int id in Relics)
                    if (owned.All(item => item.itemId != id)
                        && ContentDatabase.CreateItemData(id, ItemRank.Basic, 1, ItemRefinementQuality.Normal, 0, 0.875f, isSpecialItem: true) is { } relic)
                        window.AddItem(relic, BrokenRelic, 1, false);
                window.ShowSlotsHideRest(6);
                window.SetCloseOnPurchase(true);
                // Room for the three rows.
                window.SetPosAndHeight(0, 930);
                window.SetForBrokenRelicVendor();
                window.SetPlayerCurrency(BrokenRelic);
                break;

            case VendorType.JewelerVendor:
                CurrencyType[] fragments = [PerfectJewelFragment, FlawlessJewelFragment, NormalJewelFragment, FlawedJewelFragment, ChippedJewelFragment];
                for (int i = 1; i < fragments.Length; i++)
                    window.AddItem(fragments[i - 1], 1, fragments[i], 50);
                window.SetPlayerCurrency(fragments);
                break;
        }

        void Upwards(params CurrencyType[] steps)
        {
            for (int i = 1; i < steps.Length; i++)
                window.AddItem(steps[i], 1, steps[i - 1], CurrencyConverter.GenericConversion(steps[i], steps[i - 1], 1));
        }

        void Sell(CurrencyType coin, params (CurrencyType Gives, int Amount, int Price)[] rows)
        {
            foreach (var (gives, amount, price) in rows)
                window.AddItem(gives, amount, coin, price);
        }

        void SellMount(MountType mount, CurrencyType coin, int price) =>
            SellOnce(ConsumableItemType.Mount, (int)mount, ST.SaveManager.playerProgressData.mountData.IsMountUnlocked(mount), coin, price);

        void SellOnce(ConsumableItemType type, int id, bool isOwned, CurrencyType coin, int price)
        {
            if (!isOwned && !ST.SaveManager.playerProgressData.consumableInventoryData.Any(item => item.consumableType == type && item.itemId == id))
                window.AddItem(new QVInventory.QVConsumableItemData(type, id), coin, price);
        }
    }

    private static void FillGuildShop(ShopVendorController window)
    {
        var progress = ST.SaveManager.playerProgressData;
        foreach (var (counter, most) in new[]
            { (LimitedUseageContent.ClanShopDivineEssence, 1), (LimitedUseageContent.ClanShopTransfusionCore, 2), (LimitedUseageContent.ClanShopBeastSoul, 5) })
            progress.AddOrUpdateLimit(counter, most, ResetType.IntervalInDailyMidnight, 0, 1);
        progress.ResetLimitsIfNeeded();
        int level = (int)(ST.GameplayManager.guildController.GetPlayerGuildData()?.GuildProgress.Level ?? 0);
        (CurrencyType Gives, int Amount, int Price, LimitedUseageContent? Limit, int Level)[] rows =
        [
            (PowerCore, 500, 100, null, -1), (RareTreasureKey, 1, 100, null, -1), (DivineEssence, 1, 7_500, LimitedUseageContent.ClanShopDivineEssence, 12),
            (TransfusionCore, 1, 1_500, LimitedUseageContent.ClanShopTransfusionCore, 12), (EpicTreasureKey, 1, 500, null, 12), (NormalCatalyst, 1, 200, null, 12),
            (LegendaryTreasureKey, 1, 1_500, null, 18), (SuperiorCatalyst, 1, 600, null, 18), (GreaterLuckShard, 1, 500, null, 18),
            (BeastSoul, 1, 3_150, LimitedUseageContent.ClanShopBeastSoul, 26), (UltimateLuckShard, 1, 2_000, null, 26), (ExceptionalCatalyst, 1, 2_500, null, 26),
        ];
        foreach (var row in rows)
            window.AddItem(row.Gives, row.Amount, ClanBond, row.Price, row.Limit, row.Level, level);
        window.SetPlayerCurrency(ClanBond);
    }

    private static string TitleOf(VendorType vendor) => vendor switch
    {
        VendorType.ForgingMaterialExchange => ST.Text("shop_ui_title_forging_resources"),
        VendorType.RefiningMaterialExchange => ST.Text("shop_ui_title_refining_resources"),
        VendorType.ClanShop => $"{RichText.Literal(ST.GameplayManager.guildController.GetPlayerGuildData()?.GuildName ?? "")} - {ST.Text("clan_shop")}",
        VendorType.MiningVendor => Npc(WorldNpcType.RockyDigsmore),
        VendorType.LoggingVendor => Npc(WorldNpcType.TimberlyChopwell),
        VendorType.FishingVendor => Npc(WorldNpcType.BobberBaitsmuch),
        VendorType.PetVendor => Npc(WorldNpcType.PawlineTailswag),
        VendorType.AugmentationVendor => ST.Text("shop_ui_title_augmentation_resources"),
        VendorType.LeaderboardMedalShop => ST.Text("shop_ui_title_leaderboard_medal"),
        VendorType.LoyaltyVendor => ST.Text("shop_ui_title_loyalty_points"),
        VendorType.RelicVendor => Npc(WorldNpcType.EldrakTheBinder),
        VendorType.JewelerVendor => Npc(WorldNpcType.JadeBrightcut),
        _ => throw new ArgumentOutOfRangeException(nameof(vendor), vendor, null),
    };

    private static string Npc(WorldNpcType npc) => ST.ContentManager.GetNpcTitle(npc);
}
