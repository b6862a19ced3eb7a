using System.Globalization;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>Answers guests' requests to the online services. Each is a single HTTP request, after which the connection ends.</summary>
internal static class ServiceRequests
{
    public const string Path = "/services/";
    private const int MaxBytes = 64 << 10;

    public static bool IsFor(HttpHead head) => head.Method == "POST" && head.Path.StartsWith(Path, StringComparison.Ordinal);

    public static async Task Answer(GameServer server, HttpHead head, Stream stream, string peer, CancellationToken stop)
    {
        if (!int.TryParse(head["Content-Length"], NumberStyles.None, CultureInfo.InvariantCulture, out int length) || length > MaxBytes)
        {
            await stream.WriteAsync(HttpHead.Answer("413 Content Too Large", "Connection: close", "Content-Length: 0"), stop).ConfigureAwait(false);
            return;
        }
        byte[] request = new byte[length];
        await stream.ReadExactlyAsync(request, stop).ConfigureAwait(false);
        var answer = await Ask(server, head.Path[Path.Length..], Encoding.UTF8.GetString(request), peer).ConfigureAwait(false);
        byte[] body = Encoding.UTF8.GetBytes(answer.ToString(Formatting.None));
        byte[] answerHead = HttpHead.Answer("200 OK", "Connection: close", "Content-Type: application/json", $"Content-Length: {body.Length}");
        await stream.WriteAsync((byte[])[.. answerHead, .. body], stop).ConfigureAwait(false);
    }

    private static async Task<JObject> Ask(GameServer server, string operation, string arguments, string peer)
    {
        try
        {
            return new JObject { ["result"] = await server.AskService(operation, JObject.Parse(arguments), peer).ConfigureAwait(false) };
        }
        catch (AuthenticationFailedException e)
        {
            return new JObject { ["refused"] = e.Message };
        }
        catch (RequestFailedException e)
        {
            return new JObject { ["failed"] = e.Message };
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            if (e is not JsonException)
                server.Log.Write($"{operation} failed: {e}");
            return new JObject { ["failed"] = "The request failed." };
        }
    }
}
