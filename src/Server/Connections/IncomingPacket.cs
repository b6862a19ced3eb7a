using System.Globalization;
using System.Security.Cryptography;
using System.Text.Json;

namespace Server;

/// <summary>A received packet, decrypted and parsed. It may be unreadable.</summary>
internal sealed class IncomingPacket : IDisposable
{
    /// <summary>Maximum length of a message. Only logins and saves may be longer, because they contain a whole save.</summary>
    private const int MaxUsualLength = 64 << 10;

    private readonly JsonDocument? document;

    private IncomingPacket(int? request, JsonDocument? document = null, PacketType type = default, JsonElement data = default)
    {
        this.document = document;
        Request = request;
        Type = type;
        Data = data;
    }

    public bool IsReadable => document is not null;

    /// <inheritdoc cref="Packet.Request"/>
    public int? Request { get; }

    public PacketType Type { get; }

    /// <summary>The packet's data, or an undefined element if it has none.</summary>
    public JsonElement Data { get; }

    public static IncomingPacket Read(string frame, KeyPair keys)
    {
        JsonDocument? document = null;
        int? request = null;
        try
        {
            string text = keys.Decrypt(frame);
            if (!HasWholeCharacters(text))
                return new IncomingPacket(request);
            document = JsonDocument.Parse(text);
            var packet = document.RootElement;
            if (packet.ValueKind == JsonValueKind.Object)
            {
                request = NumberOf(packet);
                if (packet.TryGetProperty("type", out var name)
                    && TypeOf(name) is { } type
                    && (frame.Length <= MaxUsualLength || type is PacketType.Login or PacketType.SaveGame))
                    return new IncomingPacket(request, document, type, packet.TryGetProperty("data", out var data) ? data : default);
            }
        }
        catch (Exception e) when (e is FormatException or CryptographicException or JsonException or ArgumentException)
        {
            // The client uses other keys, or the message isn't a packet.
        }
        document?.Dispose();
        return new IncomingPacket(request);
    }

    public void Dispose() => document?.Dispose();

    /// <summary>
    /// Returns whether all escaped surrogates come in pairs. The parser accepts a lone surrogate, but reading the text would fail later.
    /// </summary>
    private static bool HasWholeCharacters(string json)
    {
        bool awaitsLow = false;
        for (int i = json.IndexOf('\\'); i >= 0 && i + 1 < json.Length; i = json.IndexOf('\\', i))
        {
            bool isEscape = json[i + 1] == 'u' && i + 6 <= json.Length;
            char unit = '\0';
            if (isEscape && ushort.TryParse(json.AsSpan(i + 2, 4), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out ushort code))
                unit = (char)code;
            i += isEscape ? 6 : 2;
            if (char.IsLowSurrogate(unit) != awaitsLow)
                return false;
            awaitsLow = char.IsHighSurrogate(unit);
            if (awaitsLow && (i >= json.Length || json[i] != '\\'))
                return false;
        }
        return !awaitsLow;
    }

    private static int? NumberOf(JsonElement packet) =>
        packet.TryGetProperty("request", out var number) && number.ValueKind == JsonValueKind.Number && number.TryGetInt32(out int value) ? value : null;

    private static PacketType? TypeOf(JsonElement name) => name.ValueKind switch
    {
        JsonValueKind.String when Enum.TryParse<PacketType>(name.GetString(), ignoreCase: true, out var type) && Enum.IsDefined(type) => type,
        JsonValueKind.Number when name.TryGetInt32(out int number) && Enum.IsDefined((PacketType)number) => (PacketType)number,
        _ => null,
    };
}
