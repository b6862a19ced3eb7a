using System.Globalization;
using Newtonsoft.Json;

namespace Game;

/// <summary>Writes an obfuscated value as a plain JSON value, and obfuscates the values that it reads.</summary>
public abstract class SecureValueConverter<T> : JsonConverter<T>
{
    /// <summary>Obfuscates the value of a JSON token that is neither an object nor an array. <paramref name="value"/> is null for JSON null.</summary>
    protected abstract T Read(object? value);

    public sealed override T ReadJson(JsonReader reader, Type objectType, T? existingValue, bool hasExistingValue, JsonSerializer serializer)
    {
        if (reader.TokenType is JsonToken.StartObject or JsonToken.StartArray)
            throw Failure(reader, cause: null);
        try
        {
            return Read(reader.Value);
        }
        catch (Exception e) when (e is FormatException or OverflowException or InvalidCastException)
        {
            throw Failure(reader, e);
        }
    }

    private static JsonSerializationException Failure(JsonReader reader, Exception? cause) =>
        new($"Could not read {reader.Value ?? reader.TokenType} as {typeof(T).Name}. Path '{reader.Path}'.", cause!);

    /// <summary>Converts a number that is stored as a string, so that it is rounded like other numbers. Returns all other values unchanged.</summary>
    protected static object? Number(object? value) =>
        value is string text ? decimal.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture) : value;
}

public sealed class SecureIntConverter : SecureValueConverter<SecureInt>
{
    protected override SecureInt Read(object? value) => Convert.ToInt32(Number(value), CultureInfo.InvariantCulture);

    public override void WriteJson(JsonWriter writer, SecureInt value, JsonSerializer serializer) => writer.WriteValue(value.Value);
}

public sealed class SecureLongConverter : SecureValueConverter<SecureLong>
{
    protected override SecureLong Read(object? value) => Convert.ToInt64(Number(value), CultureInfo.InvariantCulture);

    public override void WriteJson(JsonWriter writer, SecureLong value, JsonSerializer serializer) => writer.WriteValue(value.Value);
}

public sealed class SecureFloatConverter : SecureValueConverter<SecureFloat>
{
    protected override SecureFloat Read(object? value) => Convert.ToSingle(value, CultureInfo.InvariantCulture);

    public override void WriteJson(JsonWriter writer, SecureFloat value, JsonSerializer serializer) => writer.WriteValue(value.Value);
}

public sealed class SecureBoolConverter : SecureValueConverter<SecureBool>
{
    protected override SecureBool Read(object? value) => Convert.ToBoolean(value, CultureInfo.InvariantCulture);

    public override void WriteJson(JsonWriter writer, SecureBool value, JsonSerializer serializer) => writer.WriteValue(value.Value);
}

public sealed class SecureStringConverter : SecureValueConverter<SecureString>
{
    protected override SecureString Read(object? value) =>
        value is null ? null : Convert.ToString(value, CultureInfo.InvariantCulture);

    public override void WriteJson(JsonWriter writer, SecureString value, JsonSerializer serializer) => writer.WriteValue(value.Value);
}
