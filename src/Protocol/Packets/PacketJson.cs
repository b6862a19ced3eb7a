using System.Text.Json;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Protocol;

/// <summary>
/// Converts packets to JSON and back. Records define their own format, so the serializer settings only matter for other data inside them.
/// </summary>
public static class PacketJson
{
    private static readonly JsonSerializerSettings plain = new()
    {
        ReferenceLoopHandling = ReferenceLoopHandling.Ignore,

        // Don't convert strings that look like dates, because a record may expect a string.
        DateParseHandling = DateParseHandling.None,
    };

    /// <summary>Settings for data from outside: null values don't overwrite the defaults of members.</summary>
    private static readonly JsonSerializerSettings guarded = new() { DateParseHandling = DateParseHandling.None, NullValueHandling = NullValueHandling.Ignore };

    /// <param name="settings">Serializer settings for a save inside the packet, or null for the default settings.</param>
    public static string Write(Packet packet, JsonSerializerSettings? settings = null) => JsonConvert.SerializeObject(packet, settings ?? plain);

    public static string Write(PacketType type, object? record, int? request = null) => Write(new Packet { Type = type, Data = record, Request = request });

    public static Packet Read(string text) =>
        JsonConvert.DeserializeObject<Packet>(text, plain) ?? throw new JsonSerializationException("This isn't a packet.");

    /// <summary>Returns the record of a received packet. Throws an exception if the packet doesn't contain such a record.</summary>
    public static T Record<T>(this Packet packet) where T : PacketRecord =>
        (packet.Data as JToken)?.ToObject<T>(Newtonsoft.Json.JsonSerializer.Create(plain))
        ?? throw new JsonSerializationException($"{packet.Type} doesn't contain {typeof(T).Name}.");

    /// <summary>
    /// Returns the record, or null if it is missing or has the wrong format. This parses the record's text a second time, which takes about
    /// a microsecond; a reader for the existing elements was no faster.
    /// </summary>
    public static T? TryRead<T>(JsonElement data)
    {
        try
        {
            return data.ValueKind == JsonValueKind.Object ? JsonConvert.DeserializeObject<T>(data.GetRawText(), guarded) : default;
        }
        catch (Newtonsoft.Json.JsonException)
        {
            return default;
        }
    }
}
