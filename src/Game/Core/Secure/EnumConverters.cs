using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Game;

/// <summary>Reads enum values as they are stored in the save.</summary>
internal static class EnumText
{
    /// <summary>Accepts the exact name of a member, and any integer, even if no member has this value.</summary>
    public static bool TryParse<T>(string? text, out T value) where T : struct, Enum
    {
        if (int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int number))
        {
            value = (T)Enum.ToObject(typeof(T), number);
            return true;
        }
        value = default;
        return text is not null && Enum.IsDefined(typeof(T), text) && Enum.TryParse(text, out value);
    }

    public static string? Of(JsonReader reader) => Convert.ToString(reader.Value, CultureInfo.InvariantCulture);
}

/// <summary>Stores obfuscated enum values by name. Unknown names throw an exception.</summary>
public sealed class SecureEnumConverter<T> : JsonConverter<SecureEnum<T>> where T : struct, Enum
{
    public override SecureEnum<T> ReadJson(
        JsonReader reader, Type objectType, SecureEnum<T> existingValue, bool hasExistingValue, JsonSerializer serializer) =>
        EnumText.TryParse(EnumText.Of(reader), out T value)
            ? value
            : throw new JsonSerializationException($"\"{reader.Value}\" is not a valid {typeof(T).Name}. Path '{reader.Path}'.");

    public override void WriteJson(JsonWriter writer, SecureEnum<T> value, JsonSerializer serializer) => writer.WriteValue(value.ToString());
}

/// <summary>Not used by the game: stores enum values by name. An unknown name is read as the member with the value 0, and logs a warning.</summary>
public sealed class SafeEnumConverter<T> : JsonConverter<T> where T : struct, Enum
{
    public override T ReadJson(JsonReader reader, Type objectType, T existingValue, bool hasExistingValue, JsonSerializer serializer)
    {
        string? text = EnumText.Of(reader);
        if (!EnumText.TryParse(text, out T value))
            Log.Warning($"[SafeEnumConverter<{typeof(T).Name}>] Ignored unknown enum value: {text}");
        return value;
    }

    public override void WriteJson(JsonWriter writer, T value, JsonSerializer serializer) => writer.WriteValue(value.ToString());
}

/// <summary>Stores dictionaries whose keys are enum members. Entries with unknown names are skipped, and log a warning.</summary>
public sealed class SafeEnumKeyDictionaryConverter<TKey, TValue> : JsonConverter where TKey : struct, Enum
{
    public override bool CanConvert(Type objectType) => objectType == typeof(OrderedDictionary<TKey, TValue>);

    public override object ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        var entries = new OrderedDictionary<TKey, TValue>();
        foreach (var property in JObject.Load(reader).Properties())
        {
            if (EnumText.TryParse(property.Name, out TKey key))
                entries[key] = property.Value.ToObject<TValue>(serializer)!;
            else
                Log.Warning($"[SaveManager] Ignored unknown enum key: {property.Name}");
        }
        return entries;
    }

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        writer.WriteStartObject();
        foreach (var (key, entry) in (OrderedDictionary<TKey, TValue>)value!)
        {
            writer.WritePropertyName(key.ToString());
            serializer.Serialize(writer, entry, typeof(TValue));
        }
        writer.WriteEndObject();
    }
}
