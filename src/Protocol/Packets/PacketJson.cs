using System.Text.Json;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Protocol;

/// <summary>Packets as text. The records know their own form, so any settings will do; those given here serve what else is inside.</summary>
public static class PacketJson
{
    private static readonly JsonSerializerSettings plain = new()
    {
        ReferenceLoopHandling = ReferenceLoopHandling.Ignore,

        // Texts that look like dates stay as they are until a record asks for a date.
        DateParseHandling = DateParseHandling.None,
    };

    /// <summary>For what others send: a null where a value belongs leaves the member's first value.</summary>
    private static readonly JsonSerializerSettings guarded = new() { DateParseHandling = DateParseHandling.None, NullValueHandling = NullValueHandling.Ignore };

    /// <param name="settings">How to write a save that the packet carries.</param>
    public static string Write(Packet packet, JsonSerializerSettings? settings = null) => JsonConvert.SerializeObject(packet, settings ?? plain);

    public static string Write(PacketType type, object? record) => Write(new Packet { Type = type, Data = record });

    public static Packet Read(string text) =>
        JsonConvert.DeserializeObject<Packet>(text, plain) ?? throw new JsonSerializationException("This is no packet.");

    /// <summary>The record in a packet that was read. Fails when it does not fit.</summary>
    public static T Record<T>(this Packet packet) where T : PacketRecord =>
        (packet.Data as JToken)?.ToObject<T>(Newtonsoft.Json.JsonSerializer.Create(plain))
        ?? throw new JsonSerializationException($"{packet.Type} carries no {typeof(T).Name}.");

    /// <summary>
    /// The record, or null when there is none or it does not fit. Its text is read once more for it: a microsecond, and a reader over the
    /// elements that are there already was no faster.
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
