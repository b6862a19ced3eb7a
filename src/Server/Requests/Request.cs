using System.Text.Json;

namespace Server;

/// <summary>A request cannot be granted. The message is shown to the player as it is.</summary>
internal sealed class Refusal(string message, ErrorPacketCode? code = null) : Exception(message)
{
    /// <summary>Null means the request's own code.</summary>
    public ErrorPacketCode? Code { get; } = code;
}

/// <summary>
/// One packet of a logged-in player. Its changes to the data are kept wholly or not at all, and nothing is sent before they are kept.
/// </summary>
internal sealed class Request(GameServer server, Connection from, PacketType type, JsonElement data)
{
    public Connection From => from;

    public string Player => from.Player!;

    public PacketType Type => type;

    public JsonElement Data => data;

    /// <summary>The record that the packet carries.</summary>
    public T Read<T>() => PacketJson.TryRead<T>(data) ?? throw new Refusal("This request cannot be read.", ErrorPacketCode.FailedToReadPacketError);

    public void Answer(PacketType answer, object? record = null) => OnCommit(() => AnswerNow(answer, record));

    /// <summary>False when the other side is gone.</summary>
    public bool AnswerNow(PacketType answer, object? record = null) =>
        RequestTable.IsMeant(type, server.Faults.TextOf("server", "mute")) || from.Send(answer, record);

    /// <inheritdoc cref="Database.OnCommit"/>
    public void OnCommit(Action action) => server.Data.OnCommit(action);
}
