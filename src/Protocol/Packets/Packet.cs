namespace Protocol;

/// <summary>The envelope of every message between game and server.</summary>
public sealed class Packet : PacketRecord
{
    public PacketType Type { get; set; }

    /// <summary>The record that the type carries, or null. In a packet that was read it is still a tree: see <see cref="PacketJson.Read"/>.</summary>
    public object? Data { get; set; }
}
