using Newtonsoft.Json;

namespace Protocol;

/// <summary>Envelope of every message between the game and the server.</summary>
public sealed class Packet : PacketRecord
{
    public PacketType Type { get; set; }

    /// <summary>
    /// The record that belongs to the packet type, or null. In a received packet it is still a JSON tree: call <see
    /// cref="PacketJson.Record{T}"/>.
    /// </summary>
    public object? Data { get; set; }

    /// <summary>
    /// Number that the game has given to a request. The server repeats it in the answer or refusal. Null if the game doesn't wait for an answer, and in
    /// messages that the server sends on its own.
    /// </summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
    public int? Request { get; set; }
}
