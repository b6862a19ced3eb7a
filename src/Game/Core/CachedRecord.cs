using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Game;

/// <summary>
/// A saved record that keeps the text under which it was last written until a setter changes something: the save holds hundreds of them
/// and is written often.
/// </summary>
public abstract class CachedRecord
{
    internal string? CachedJson { get; set; }

    protected void InvalidateCache() => CachedJson = null;

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        InvalidateCache();
    }
}

/// <summary>Writes each record once and then copies its text; reads by key, in any order.</summary>
public abstract class CachedRecordConverter<T> : JsonConverter<T> where T : CachedRecord, new()
{
    /// <summary>Writes the members; the braces are there.</summary>
    protected abstract void Write(JsonWriter writer, T record);

    /// <summary>Takes over the members that are there.</summary>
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

    /// <summary>A member by its exact name or its number.</summary>
    protected static TEnum Enumeration<TEnum>(JToken token) where TEnum : struct, Enum =>
        EnumText.TryParse(Convert.ToString((token as JValue)?.Value, CultureInfo.InvariantCulture), out TEnum value)
            ? value
            : throw new JsonSerializationException($"\"{token}\" is no {typeof(TEnum).Name}. Path '{token.Path}'.");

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
