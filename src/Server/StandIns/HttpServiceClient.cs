using System.Net.Security;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>Uses the online services of another person's server. Each request is an HTTP request to the port of the game server.</summary>
internal sealed class HttpServiceClient : ServiceClient
{
    private readonly HttpClient http;

    public HttpServiceClient(ServerInvitation server, TimeProvider time)
        : base(time)
    {
        var handler = new SocketsHttpHandler
        {
            UseProxy = false,
            SslOptions = new SslClientAuthenticationOptions { RemoteCertificateValidationCallback = (_, certificate, _, _) => server.Invites(certificate) },
        };
        http = new HttpClient(handler) { BaseAddress = new UriBuilder("https", server.Host, server.Port, ServiceRequests.Path).Uri };
    }

    public override bool InProcess => false;

    protected override async Task<JObject> Send(string operation, JObject arguments, CancellationToken canceled)
    {
        using var body = new StringContent(arguments.ToString(Formatting.None), Encoding.UTF8, "application/json");
        using var response = await http.PostAsync(operation, body, canceled).ConfigureAwait(false);
        var answer = JObject.Parse(await response.Content.ReadAsStringAsync(canceled).ConfigureAwait(false));
        if ((string?)answer["refused"] is { } refused)
            throw new AuthenticationFailedException(refused);
        return answer["result"] as JObject ?? throw new RequestFailedException((string?)answer["failed"] ?? "The server's answer couldn't be read.");
    }
}
