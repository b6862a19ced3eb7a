using System.Text.Json;

namespace Server;

/// <summary>Thrown when a request is refused. The message is written for the player.</summary>
internal sealed class Refusal(string message, ErrorPacketCode? code = null) : Exception(message)
{
    /// <summary>Error code, or null for the request's default one.</summary>
    public ErrorPacketCode? Code { get; } = code;

    /// <summary>Refuses the request with a message unless a condition is met.</summary>
    public static void Require(bool holds, string otherwise)
    {
        if (!holds)
            throw new Refusal(otherwise);
    }
}

/// <summary>A packet from a logged-in player. Either all of its changes are stored or none, and nothing is sent before they are stored.</summary>
internal sealed class Request(GameServer server, Connection from, IncomingPacket packet)
{
    public Connection From => from;

    public string Player => from.Player!;

    public PacketType Type => packet.Type;

    public JsonElement Data => packet.Data;

    /// <summary>Returns the record in the packet. Throws a <see cref="Refusal"/> if it can't be read.</summary>
    public T Read<T>() => PacketJson.TryRead<T>(Data) ?? throw new Refusal("The server couldn't read this request.", ErrorPacketCode.FailedToReadPacketError);

    public void Answer(PacketType answer, object? record = null) => OnCommit(() => AnswerNow(answer, record));

    /// <summary>Answers immediately. Returns false if the connection has ended.</summary>
    public bool AnswerNow(PacketType answer, object? record = null) =>
        RequestTable.IsMeant(Type, server.Faults.TextOf("server", "mute")) || from.Send(answer, record, packet.Request);

    /// <inheritdoc cref="Database.OnCommit"/>
    public void OnCommit(Action action) => server.Data.OnCommit(action);
}
