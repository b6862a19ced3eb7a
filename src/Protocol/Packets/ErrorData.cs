namespace Protocol;

public sealed class ErrorData : PacketRecord
{
    public ErrorPacketCode Code { get; set; }

    /// <summary>Screens show it to the player as it is.</summary>
    public string Message { get; set; } = "";
}
