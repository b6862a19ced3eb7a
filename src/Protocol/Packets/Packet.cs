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
}
