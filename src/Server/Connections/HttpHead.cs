using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>Header of the HTTP request that opens every connection.</summary>
internal sealed class HttpHead
{
    private const int MaxBytes = 8 << 10;
    private const string WebSocketSalt = "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";

    private readonly Dictionary<string, string> fields = new(StringComparer.OrdinalIgnoreCase);

    private HttpHead(string method, string path)
    {
        Method = method;
        Path = path;
    }

    public string Method { get; }

    public string Path { get; }

    public string? this[string field] => fields.GetValueOrDefault(field);

    /// <summary>Value of the Sec-WebSocket-Accept field in the answer, or null if this isn't a valid WebSocket request.</summary>
    public string? WebSocketAccept
    {
        get
        {
            bool asked = Method == "GET"
                && Lists("Upgrade", "websocket")
                && Lists("Connection", "Upgrade")
                && this["Sec-WebSocket-Version"] == "13";
            return asked && this["Sec-WebSocket-Key"] is { Length: 24 } key
                ? Convert.ToBase64String(SHA1.HashData(Encoding.ASCII.GetBytes(key + WebSocketSalt)))
                : null;
        }
    }

    /// <summary>Reads a header up to the empty line, but no further. Returns null if it is too long, incomplete or not HTTP.</summary>
    public static async Task<HttpHead?> Read(Stream stream, CancellationToken stop)
    {
        byte[] head = new byte[MaxBytes];
        int length = 0;
        while (!head.AsSpan(0, length).EndsWith("\r\n\r\n"u8))
        {
            if (length == MaxBytes || await stream.ReadAsync(head.AsMemory(length, 1), stop).ConfigureAwait(false) == 0)
                return null;
            length++;
        }
        return Parse(Encoding.Latin1.GetString(head, 0, length));
    }

    public static byte[] Answer(string status, params string[] fields) =>
        Encoding.Latin1.GetBytes($"HTTP/1.1 {status}\r\n{string.Concat(fields.Select(field => field + "\r\n"))}\r\n");

    private static HttpHead? Parse(string text)
    {
        string[] lines = text.Split("\r\n", StringSplitOptions.RemoveEmptyEntries);
        if (lines.Length == 0 || lines[0].Split(' ') is not [var method, var path, "HTTP/1.1"])
            return null;
        var head = new HttpHead(method, path);
        foreach (string line in lines.Skip(1))
        {
            int colon = line.IndexOf(':', StringComparison.Ordinal);
            if (colon <= 0 || !head.fields.TryAdd(line[..colon], line[(colon + 1)..].Trim()))
                return null;
        }
        return head;
    }

    private bool Lists(string field, string value) =>
        this[field]?.Split(',').Any(part => part.Trim().Equals(value, StringComparison.OrdinalIgnoreCase)) == true;
}
