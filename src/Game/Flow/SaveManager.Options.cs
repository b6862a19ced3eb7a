using System.Collections;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Game;

// The options stay on the device, for all who play there.
public partial class SaveManager
{
    private const string OptionsKey = "QVN_OptionSettings";

    private static readonly JsonSerializerSettings optionSettings = new()
    {
        Formatting = Formatting.Indented,
        Converters = { new ListedMapConverter() },
    };

    public static Options options { get; set; } = new();

    /// <summary>What is stored; the first time, or when it cannot be read, what suits the device.</summary>
    public static void LoadOptions()
    {
        string text = Preferences.GetString(OptionsKey);
        try
        {
            if (text.Length > 0 && JsonConvert.DeserializeObject<Options>(text, optionSettings) is { } stored)
            {
                options = stored;
                return;
            }
        }
        catch (Exception e) when (e is JsonException or FormatException or OverflowException or InvalidCastException or ArgumentException)
        {
            Log.Error("The options cannot be read, the game starts with new ones: " + e.Message);
        }
        options = new Options { quality = GetDefaultQuality() };
    }

    public void SaveOptions() => Preferences.SetString(OptionsKey, JsonConvert.SerializeObject(options, optionSettings));

    /// <summary>By the device's memory.</summary>
    public static int GetDefaultQuality() => Device.Memory switch
    {
        < 1024 => 1,
        < 2000 => 0,
        < 6000 => 1,
        _ => 2,
    };

    /// <summary>A map as the list of its entries, keys as numbers.</summary>
    private sealed class ListedMapConverter : JsonConverter
    {
        private const string List = "_serializedList";

        public override bool CanConvert(Type objectType) =>
            objectType.IsGenericType && objectType.GetGenericTypeDefinition() == typeof(OrderedDictionary<,>);

        public override object ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
        {
            var map = (IDictionary)Activator.CreateInstance(objectType)!;
            Type[] types = objectType.GetGenericArguments();
            foreach (var entry in JObject.Load(reader)[List] ?? new JArray())
                map[entry["Key"]!.ToObject(types[0], serializer)!] = entry["Value"]!.ToObject(types[1], serializer);
            return map;
        }

        public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
        {
            writer.WriteStartObject();
            writer.WritePropertyName(List);
            writer.WriteStartArray();
            foreach (DictionaryEntry entry in (IDictionary)value!)
                serializer.Serialize(writer, new { entry.Key, entry.Value });
            writer.WriteEndArray();
            writer.WriteEndObject();
        }
    }
}
