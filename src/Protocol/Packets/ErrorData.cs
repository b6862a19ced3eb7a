namespace Protocol;

public sealed class ErrorData : PacketRecord
{
    public ErrorPacketCode Code { get; set; }

    /// <summary>Text written for the player. Most pages show it unchanged.</summary>
    public string Message { get; set; } = "";
}
