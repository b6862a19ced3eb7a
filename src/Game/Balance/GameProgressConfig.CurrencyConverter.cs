using static Protocol.CurrencyType;

namespace Game;

public static partial class GameProgressConfig
{
    public static partial class ShopSettings
    {
        public static class CurrencyConverter
        {
            /// <summary>
            /// Value of one unit of the first currency in units of the second. If a conversion needs a third currency, the first suitable entry determines
            /// which one.
            /// </summary>
            public static readonly OrderedDictionary<(CurrencyType From, CurrencyType To), float> conversionRates = new()
            {
                [(Gem, Gold)] = 1000,
                [(Gold, Gem)] = 0.001f,
                [(LoyaltyPoint, Gem)] = 0.5f,
                [(Gem, LoyaltyPoint)] = 2,
                [(ArmorUpgradeScroll, Gem)] = 4,
                [(WeaponUpgradeScroll, Gem)] = 6,
                [(JewelryUpgradeScroll, Gem)] = 4,
                [(TrinketUpgradeScroll, Gem)] = 5,
                [(FollowerUpgradeScroll, Gem)] = 5,
                [(ForgingDust, Gem)] = 6,
                [(DivineEssence, ForgingDust)] = 2880,
                [(CelestialSigil, ForgingDust)] = 46080,
                [(EternalSphere, ForgingDust)] = 368640,
                [(ForgingDust, DivineEssence)] = 1 / 2880f,
                [(ForgingDust, CelestialSigil)] = 1 / 46080f,
                [(ForgingDust, EternalSphere)] = 1 / 368640f,
                [(WeakCatalyst, PowerCore)] = 2500,
                [(NormalCatalyst, WeakCatalyst)] = 5,
                [(SuperiorCatalyst, NormalCatalyst)] = 5,
                [(ExceptionalCatalyst, SuperiorCatalyst)] = 5,
                [(LesserLuckShard, PowerCore)] = 1000,
                [(GreaterLuckShard, LesserLuckShard)] = 5,
                [(UltimateLuckShard, GreaterLuckShard)] = 5,
            };

            public static readonly Dictionary<ItemGreaterType, (CurrencyType Currency, int Value)> itemBaseConversionRates = new()
            {
                [ItemGreaterType.Weapon] = (Gem, 20),
                [ItemGreaterType.Armor] = (Gem, 10),
                [ItemGreaterType.Relic] = (Gem, 30),
                [ItemGreaterType.Jewelry] = (Gem, 10),
                [ItemGreaterType.Trinket] = (Gem, 15),
                [ItemGreaterType.Follower] = (Gem, 15),
            };

            /// <summary>Factors for the value of an item, by rank. Items of the lowest rank can't be converted.</summary>
            public static readonly Dictionary<ItemRank, int> itemRankConversionMultiplier = new()
            {
                [ItemRank.Common] = 10,
                [ItemRank.Rare] = 20,
                [ItemRank.Epic] = 100,
                [ItemRank.RadiantEpic] = 250,
                [ItemRank.Ascended] = 500,
                [ItemRank.RadiantAscended] = 1000,
                [ItemRank.Divine] = 2500,
                [ItemRank.Divine1] = 2600,
                [ItemRank.Divine2] = 2700,
                [ItemRank.Celestial] = 3000,
                [ItemRank.Celestial1] = 3250,
                [ItemRank.Celestial2] = 3350,
                [ItemRank.Celestial3] = 3500,
                [ItemRank.Eternal] = 5000,
            };

            /// <summary>Converts an amount with the rate that is defined for the two currencies, in either direction.</summary>
            public static int ConvertCurrency(CurrencyType from, CurrencyType to, int amount) =>
                TryConvert(from, to, amount)
                ?? throw new ArgumentException($"Conversion rate from {from} to {to} not defined.");

            /// <summary>Converts an amount directly or, if no rate is defined, through a third currency.</summary>
            public static int GenericConversion(CurrencyType from, CurrencyType to, int amount)
            {
                if (from == to)
                    return amount;
                if (conversionRates.ContainsKey((from, to)))
                    return ConvertCurrency(from, to, amount);
                foreach (var (start, middle) in conversionRates.Keys)
                    if (start == from && TryConvert(middle, to, ConvertCurrency(from, middle, amount)) is { } converted)
                        return converted;
                throw new ArgumentException($"Conversion path from {from} to {to} not defined.");
            }

            public static SecureInt ConvertItemToCurrency(ItemGreaterType itemType, ItemRank rank, CurrencyType to)
            {
                if (!itemBaseConversionRates.TryGetValue(itemType, out var rate))
                    throw new ArgumentException($"Conversion rate for {itemType} not defined.");
                int value = rate.Value * itemRankConversionMultiplier[rank];
                return to == rate.Currency ? value : ConvertCurrency(rate.Currency, to, value);
            }

            private static int? TryConvert(CurrencyType from, CurrencyType to, int amount) =>
                conversionRates.TryGetValue((from, to), out float rate) ? (int)(rate * amount)
                : conversionRates.TryGetValue((to, from), out rate) ? (int)(amount / rate)
                : null;
        }
    }
}
