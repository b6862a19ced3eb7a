using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Game;

/// <summary>
/// A record in the save that keeps its JSON text until one of its properties changes. This saves time, because the save contains hundreds of records and is
/// written often.
/// </summary>
public abstract class CachedRecord
{
    internal string? CachedJson { get; set; }

    public void InvalidateCache() => CachedJson = null;

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        InvalidateCache();
    }
}

/// <summary>Serializes a record only if it has changed since the last time. Reads properties by name, in any order.</summary>
public abstract class CachedRecordConverter<T> : JsonConverter<T> where T : CachedRecord, new()
{
    /// <summary>Writes the properties, without the braces around them.</summary>
    protected abstract void Write(JsonWriter writer, T record);

    /// <summary>Reads the properties that exist in <paramref name="source"/>.</summary>
    protected abstract void Read(JObject source, T record, JsonSerializer serializer);

    public sealed override void WriteJson(JsonWriter writer, T? value, JsonSerializer serializer)
    {
        if (value is null)
        {
            writer.WriteNull();
            return;
        }
        writer.WriteRawValue(value.CachedJson ??= Text(value));
    }

    public sealed override T? ReadJson(JsonReader reader, Type objectType, T? existingValue, bool hasExistingValue, JsonSerializer serializer)
    {
        if (reader.TokenType == JsonToken.Null)
            return null;
        var record = new T();
        Read(JObject.Load(reader), record, serializer);
        return record;
    }

    /// <summary>Reads an enum value by its exact name or its number.</summary>
    protected static TEnum Enumeration<TEnum>(JToken token) where TEnum : struct, Enum =>
        EnumText.TryParse(Convert.ToString((token as JValue)?.Value, CultureInfo.InvariantCulture), out TEnum value)
            ? value
            : throw new JsonSerializationException($"\"{token}\" is not a valid {typeof(TEnum).Name}. Path '{token.Path}'.");

    private string Text(T record)
    {
        using var text = new StringWriter(CultureInfo.InvariantCulture);
        using var writer = new JsonTextWriter(text);
        writer.WriteStartObject();
        Write(writer, record);
        writer.WriteEndObject();
        return text.ToString();
    }
}
