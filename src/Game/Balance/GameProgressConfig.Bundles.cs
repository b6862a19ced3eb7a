using static Protocol.CurrencyType;

namespace Game;

public static partial class GameProgressConfig
{
    public static partial class ShopSettings
    {
        /// <summary>Equipment bundles sold for play money. The player gets exactly the items and currencies listed here.</summary>
        public static class Bundles
        {
            public sealed class BundleDefinition
            {
                /// <summary>IDs of the items in the bundle.</summary>
                public required int[] itemsIds;

                /// <summary>Amounts, in display order.</summary>
                public required Dictionary<CurrencyType, int> currencies;

                public required ItemRank starterPackItemRank;
                public required ItemRefinementQuality starterPackItemRefinement;
                public required float starterPackItemRollProc;
                public required int starterPackItemLevel;
            }

            public const int starterPackGems = 12_000;
            public const int starterPackGolds = 5_000_000;
            public const int starterPackArmorScroll = 700;
            public const int starterPackWeaponScroll = 400;
            public const int AscendancePackGems = 24_000;
            public const int AscendancePackGolds = 10_000_000;
            public const int AscendancePackWeaponScroll = 1_500;
            public const int AscendancePackTrinketScroll = 750;
            public const int AscendancePackJewelryScroll = 750;

            public static readonly int[] warriorsLegacyPackItems = [8, 51, 52, 55, 56, 53, 50, 54];
            public static readonly int[] huntersLegacyPackItems = [6, 59, 60, 63, 58, 62, 57, 61];
            public static readonly int[] warriorsAscendancePackItems = [8, 9, 16, 23, 28];
            public static readonly int[] huntersAscendancePackItems = [6, 7, 22, 26, 28];

            public static readonly BundleDefinition warriorsLegacyPack = LegacyPack(warriorsLegacyPackItems);
            public static readonly BundleDefinition huntersLegacyPack = LegacyPack(huntersLegacyPackItems);
            public static readonly BundleDefinition warriorsAscendancePack = AscendancePack(warriorsAscendancePackItems);
            public static readonly BundleDefinition huntersAscendancePack = AscendancePack(huntersAscendancePackItems);
            public static readonly BundleDefinition warriorsDivinePack = DivinePack([8, 9, 78, 50, 51, 52, 53, 54, 55, 56]);
            public static readonly BundleDefinition huntersDivinePack = DivinePack([1, 2, 79, 57, 58, 59, 60, 61, 62, 63]);
            public static readonly BundleDefinition knightsDivinePack = DivinePack([77, 80, 24, 29, 30, 31, 32, 33, 34, 35]);

            /// <summary>Returns the bundle with this product ID, or null if there is none.</summary>
            public static BundleDefinition? GetBundleDefinition(string bundleName) => bundleName switch
            {
                "bundle_starterpack_melee" => warriorsLegacyPack,
                "bundle_starterpack_ranged" => huntersLegacyPack,
                "bundle_ascendancepack_melee" => warriorsAscendancePack,
                "bundle_ascendancepack_ranged" => huntersAscendancePack,
                "bundle_divinepack_melee" => warriorsDivinePack,
                "bundle_divinepack_ranged" => huntersDivinePack,
                "bundle_divinepack_knight" => knightsDivinePack,
                _ => null,
            };

            private static BundleDefinition LegacyPack(int[] items) => new()
            {
                itemsIds = items,
                starterPackItemRank = ItemRank.Epic,
                starterPackItemRefinement = ItemRefinementQuality.Weak,
                starterPackItemRollProc = 1.25f,
                starterPackItemLevel = 20,
                currencies = new()
                {
                    [Gem] = starterPackGems,
                    [Gold] = starterPackGolds,
                    [ArmorUpgradeScroll] = starterPackArmorScroll,
                    [WeaponUpgradeScroll] = starterPackWeaponScroll,
                },
            };

            private static BundleDefinition AscendancePack(int[] items) => new()
            {
                itemsIds = items,
                starterPackItemRank = ItemRank.RadiantAscended,
                starterPackItemRefinement = ItemRefinementQuality.Weak,
                starterPackItemRollProc = 1.25f,
                starterPackItemLevel = 40,
                currencies = new()
                {
                    [Gem] = AscendancePackGems,
                    [Gold] = AscendancePackGolds,
                    [TrinketUpgradeScroll] = AscendancePackTrinketScroll,
                    [WeaponUpgradeScroll] = AscendancePackWeaponScroll,
                    [JewelryUpgradeScroll] = AscendancePackJewelryScroll,
                },
            };

            private static BundleDefinition DivinePack(int[] items) => new()
            {
                itemsIds = items,
                starterPackItemRank = ItemRank.Divine,
                starterPackItemRefinement = ItemRefinementQuality.Normal,
                starterPackItemRollProc = 1.4f,
                starterPackItemLevel = 80,
                currencies = new()
                {
                    [Gem] = 24_000,
                    [Gold] = 2_000_000,
                    [ArmorUpgradeScroll] = 2_000,
                    [JewelryUpgradeScroll] = 2_000,
                },
            };
        }
    }
}
