using System.Security.Cryptography;
using System.Text.Json;

namespace Server;

/// <summary>A frame as it came in: decrypted and taken apart, or found unreadable.</summary>
internal sealed class IncomingPacket : IDisposable
{
    /// <summary>Only a login and a save, which carry a whole save, may be larger.</summary>
    private const int MostPlainFrame = 64 << 10;

    private readonly JsonDocument? document;

    private IncomingPacket(JsonDocument? document, PacketType type, JsonElement data)
    {
        this.document = document;
        Type = type;
        Data = data;
    }

    public bool IsReadable => document is not null;

    public PacketType Type { get; }

    /// <summary>Undefined when the packet carries none.</summary>
    public JsonElement Data { get; }

    public static IncomingPacket Read(string frame, KeyPair keys)
    {
        JsonDocument? document = null;
        try
        {
            document = JsonDocument.Parse(keys.Decrypt(frame));
            var packet = document.RootElement;
            if (packet.ValueKind == JsonValueKind.Object
                && packet.TryGetProperty("type", out var name)
                && TypeOf(name) is { } type
                && (frame.Length <= MostPlainFrame || type is PacketType.Login or PacketType.SaveGame))
                return new IncomingPacket(document, type, packet.TryGetProperty("data", out var data) ? data : default);
        }
        catch (Exception e) when (e is FormatException or CryptographicException or JsonException or ArgumentException)
        {
            // Another key pair, or no packet at all.
        }
        document?.Dispose();
        return new IncomingPacket(null, default, default);
    }

    public void Dispose() => document?.Dispose();

    private static PacketType? TypeOf(JsonElement name) => name.ValueKind switch
    {
        JsonValueKind.String when Enum.TryParse<PacketType>(name.GetString(), ignoreCase: true, out var type) && Enum.IsDefined(type) => type,
        JsonValueKind.Number when name.TryGetInt32(out int number) && Enum.IsDefined((PacketType)number) => (PacketType)number,
        _ => null,
    };
}
