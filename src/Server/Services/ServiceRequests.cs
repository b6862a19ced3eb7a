using System.Globalization;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>The online services for guests: one question as an HTTP request, one answer, and the connection ends.</summary>
internal static class ServiceRequests
{
    public const string Path = "/services/";
    private const int MostBytes = 64 << 10;

    public static bool IsFor(HttpHead head) => head.Method == "POST" && head.Path.StartsWith(Path, StringComparison.Ordinal);

    public static async Task Answer(GameServer server, HttpHead head, Stream line, string peer, CancellationToken stop)
    {
        if (!int.TryParse(head["Content-Length"], NumberStyles.None, CultureInfo.InvariantCulture, out int length) || length > MostBytes)
        {
            await line.WriteAsync(HttpHead.Answer("413 Content Too Large", "Connection: close", "Content-Length: 0"), stop).ConfigureAwait(false);
            return;
        }
        byte[] question = new byte[length];
        await line.ReadExactlyAsync(question, stop).ConfigureAwait(false);
        var answer = await Ask(server, head.Path[Path.Length..], Encoding.UTF8.GetString(question), peer).ConfigureAwait(false);
        byte[] body = Encoding.UTF8.GetBytes(answer.ToString(Formatting.None));
        byte[] answerHead = HttpHead.Answer("200 OK", "Connection: close", "Content-Type: application/json", $"Content-Length: {body.Length}");
        await line.WriteAsync((byte[])[.. answerHead, .. body], stop).ConfigureAwait(false);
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
