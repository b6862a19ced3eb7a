namespace Protocol;

/// <summary>The envelope of every message between game and server.</summary>
public sealed partial class Packet
{
}
