using System.Net.Security;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>To somebody else's server: each question is a request of its own on the game server's port.</summary>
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

    protected override async Task<JObject> Carry(string operation, JObject arguments, CancellationToken givenUp)
    {
        using var body = new StringContent(arguments.ToString(Formatting.None), Encoding.UTF8, "application/json");
        using var response = await http.PostAsync(operation, body, givenUp).ConfigureAwait(false);
        var answer = JObject.Parse(await response.Content.ReadAsStringAsync(givenUp).ConfigureAwait(false));
        if ((string?)answer["refused"] is { } refused)
            throw new AuthenticationFailedException(refused);
        return answer["result"] as JObject ?? throw new RequestFailedException((string?)answer["failed"] ?? "The answer cannot be read.");
    }
}
