using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Game;

public partial class QVInventory
{
    /// <summary>Converts items to and from JSON for the save. Ranks are written as numbers. Experience, jewels and expiration date are optional.</summary>
    public sealed class QVItemDataJsonConverter : CachedRecordConverter<QVItemData>
    {
        protected override void Write(JsonWriter writer, QVItemData item)
        {
            Member("itemId").WriteValue(item.itemId.Value);
            Member("uniqueId").WriteValue(item.uniqueId);
            Member("itemGrade").WriteValue((int)item.itemGrade.Value);
            Member("itemRefinementQuality").WriteValue((int)item.itemRefinementQuality.Value);
            Member("upgradeLevel").WriteValue(item.upgradeLevel.Value);
            if (item.itemXp is { } xp)
                Member("itemXp").WriteValue(xp.Value);
            Member("isEquipped").WriteValue(item.isEquipped.Value);
            Member("isStashed").WriteValue(item.isStashed.Value);
            Member("itemType").WriteValue((int)item.itemType.Value);
            Member("isSecured").WriteValue(item.isSecured.Value);
            Member("isSpecialItem").WriteValue(item.isSpecialItem.Value);
            Member("seenInInventoryFlag").WriteValue(item.seenInInventoryFlag.Value);
            Member("isTestItem").WriteValue(item.isTestItem.Value);
            Member("rankValueProc").WriteValue(item.rankValueProc.Value);
            if (item.jewels is { } jewels)
                Write(Member("jewels"), jewels);
            if (item.expirationDate is { } end)
                Member("expirationDate").WriteValue(end);

            JsonWriter Member(string name)
            {
                writer.WritePropertyName(name);
                return writer;
            }
        }

        protected override void Read(JObject source, QVItemData item, JsonSerializer serializer)
        {
            foreach (var (key, token) in source)
            {
                switch (key)
                {
                    case "itemId": item.itemId = (int)token!; break;
                    case "uniqueId": item.uniqueId = (string?)token; break;
                    case "itemGrade": item.itemGrade = Enumeration<ItemRank>(token!); break;
                    case "itemRefinementQuality": item.itemRefinementQuality = Enumeration<ItemRefinementQuality>(token!); break;
                    case "upgradeLevel": item.upgradeLevel = (int)token!; break;
                    case "itemXp" when token!.Type == JTokenType.Integer: item.itemXp = (int)token; break;
                    case "isEquipped": item.isEquipped = (bool)token!; break;
                    case "isStashed": item.isStashed = (bool)token!; break;
                    case "itemType": item.itemType = Enumeration<ItemGreaterType>(token!); break;
                    case "isSecured": item.isSecured = (bool)token!; break;
                    case "isSpecialItem": item.isSpecialItem = (bool)token!; break;
                    case "seenInInventoryFlag": item.seenInInventoryFlag = (bool)token!; break;
                    case "isTestItem": item.isTestItem = (bool)token!; break;
                    case "rankValueProc": item.rankValueProc = (float)token!; break;
                    case "expirationDate": item.expirationDate = token!.ToObject<DateTime?>(serializer); break;
                    case "jewels": item.jewels = token!.ToObject<List<JewelProgress>>(serializer); break;
                }
            }
        }

        private static void Write(JsonWriter writer, List<JewelProgress> jewels)
        {
            writer.WriteStartArray();
            foreach (var jewel in jewels)
            {
                writer.WriteStartObject();
                writer.WritePropertyName("rank");
                writer.WriteValue((int)jewel.rank);
                writer.WritePropertyName("family");
                writer.WriteValue((int)jewel.family);
                writer.WritePropertyName("level");
                writer.WriteValue(jewel.level);
                writer.WritePropertyName("star");
                writer.WriteValue(jewel.star);
                writer.WriteEndObject();
            }
            writer.WriteEndArray();
        }
    }
}
