using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Game.Tests;

/// <summary>Checks for every date in a full save that the player loses nothing if the clock is wrong for a while.</summary>
public class SaveDateTests
{
    private static readonly DateTime now = new(2026, 7, 6, 10, 0, 0, DateTimeKind.Utc);

    public SaveDateTests() => ZavikTimeManager.ServerTime = now;

    /// <summary>If this fails for a new date, correct the date in ShortenRunawayWaits, or add it to the list if it delays nothing.</summary>
    [Fact]
    public void Nothing_is_delayed_after_the_clock_was_years_ahead()
    {
        string[] harmless =
        [
            // Paid for, or given until then.
            "professionData.tradeSkillPassValidUntil", "inventoryData.expirationDate", "shopData.shopSubscriptionData.hero_pass.expiresAt",
            // Only compared with the current date, or only shown.
            "loyaltyData.loyaltyTypes.Daily.lastDailyLoginDate", "lastDate", "accountCreationDate",
        ];
        var save = FullSave(now.AddYears(9));

        SaveManager.ShortenRunawayWaits(save, now);

        Assert.Equal(harmless.Order(), DatesOf(save).Where(entry => entry.Date > now.AddYears(1)).Select(entry => entry.Name).Order());
    }

    /// <summary>
    /// If this fails for a new date, add what it resets or removes to ClockChangeBackup. If the player loses nothing when the date passes, add the date to the
    /// list.
    /// </summary>
    [Fact]
    public void Everything_that_is_lost_while_the_clock_is_ahead_is_restored()
    {
        string[] harmless =
        [
            // When these dates have passed, something is available again or finished.
            "professionData.lastLaborRegenerationTime", "professionData.lastLaborPointsRefillTime", "professionData.lastResourceNodesRefreshTime",
            "TreasureChestCooldown.chest9", "Spawners.World1_Spwnr_7.cooldownEndTime", "Cooldowns.Item_9.StartTime",
            "Buildings.b1.constructionStartTime", "Buildings.b1.lastAccumulationTime",
            "shopData.shopDailyGoods.expireDate", "shopData.shopDailyGoods.dailyGoods.lastClaimed",
            "shopData.treasureChestHistory.chestRecordForResets.Epic.nextResetDate",
            "shopData.heroPass.freePassData.lastDailyRewardDate", "shopData.heroPass.heroPassData.lastDailyRewardDate",
            "shopData.heroPass.heroPassPlusData.lastDailyRewardDate",
            // These dates stay in the save, so a correct clock is enough.
            "professionData.tradeSkillPassValidUntil", "shopData.shopSubscriptionData.hero_pass.expiresAt", "lastDate", "accountCreationDate",
        ];
        var (date, wrong) = (now.AddHours(1), now.AddDays(40));
        var save = FullSave(date);
        var lost = SaveManager.DefaultCombinedPlayerSaveData();

        ClockChangeBackup.DateChanges(save, now, wrong);
        (lost.playerAccountData.beforeLeaps, lost.playerAccountData.lastDate) = (save.playerAccountData.beforeLeaps, wrong);
        ClockChangeBackup.CheckDate(lost, now);

        var restored = DatesOf(lost).Where(entry => entry.Date == date).Select(static entry => entry.Name);
        Assert.Equal(harmless.Order(), DatesOf(FullSave(date)).Select(static entry => entry.Name).Except(restored).Order());
    }

    /// <summary>The other tests don't see dates that are null.</summary>
    [Fact]
    public void Full_save_has_a_value_for_every_date() => JsonConvert.SerializeObject(
        FullSave(now), new JsonSerializerSettings(SaveManager.jsonSettings) { ContractResolver = new RequiredDates() });

    /// <summary>Returns the save from save.txt, with this value for all dates.</summary>
    private static SaveManager.CombinedPlayerSaveData FullSave(DateTime date)
    {
        var json = JObject.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Online", "save.txt")));
        json["playerAccountData"]!["beforeLeaps"] = new JArray();
        foreach (var value in json.Descendants().OfType<JValue>())
            if (DateOf(value) is { } old)
                value.Value = value.Value is long ? new DateTime(date.Ticks, old.Kind).ToBinary() : date;
        return json.ToObject<SaveManager.CombinedPlayerSaveData>(JsonSerializer.Create(SaveManager.jsonSettings))!;
    }

    /// <summary>Returns all dates in a save, with their names in the record for progress, world or account.</summary>
    private static IEnumerable<(string Name, DateTime Date)> DatesOf(SaveManager.CombinedPlayerSaveData save) =>
        from value in JObject.Parse(JsonConvert.SerializeObject(save, SaveManager.jsonSettings)).Descendants().OfType<JValue>()
        where DateOf(value) is not null && !value.Path.Contains("beforeLeaps")
        select (string.Join('.', value.Path.Split('.').Skip(1).Select(static name => name.Split('[')[0])), DateOf(value)!.Value);

    /// <summary>Returns a value as a date, or null if it isn't one. Some dates are stored as numbers.</summary>
    private static DateTime? DateOf(JValue value) => value.Value switch
    {
        DateTime date => date,
        long number when DateTime.FromBinary(number) is { Year: > 2000 } date => date,
        _ => null,
    };

    private sealed class RequiredDates : DefaultContractResolver
    {
        protected override JsonProperty CreateProperty(MemberInfo member, MemberSerialization memberSerialization)
        {
            var property = base.CreateProperty(member, memberSerialization);
            if (property.PropertyType == typeof(DateTime?))
                property.ShouldSerialize = owner =>
                {
                    Assert.True(property.ValueProvider!.GetValue(owner) is not null, $"Add a date for {property.PropertyName} to save.txt.");
                    return true;
                };
            return property;
        }
    }
}
