using System.Collections.Concurrent;
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Text;
using System.Text.Json.Nodes;
using Microsoft.Extensions.Time.Testing;

namespace Server.Tests;

/// <summary>
/// Tests real connections on this computer: TLS, the WebSocket handshake, messages and timeouts. Most other tests connect in memory.
/// </summary>
public sealed class SocketTests : IDisposable
{
    private static readonly TimeSpan timeout = TimeSpan.FromSeconds(20);

    private readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("server");
    private readonly GameServer server;
    private readonly ServerInvitation invitation;
    private readonly ConcurrentQueue<string> log = new();

    public SocketTests()
    {
        server = GameServer.Start(new ServerOptions { DataFolder = folder.FullName, Log = log.Enqueue });
        invitation = server.Invitation!;
    }

    public void Dispose()
    {
        server.Dispose();
        folder.Delete(recursive: true);
    }

    [Fact]
    public async Task Game_can_log_in_send_packets_and_be_kicked()
    {
        string token = await server.Queue.Ask(() => server.Tokens.Issue(server.Accounts.Create().Player));
        var socket = new TlsSocket(invitation);
        var events = new List<string>();
        var frames = new Queue<string>();
        socket.Opened += () => events.Add("open");
        socket.Closed += code => events.Add($"closed {code}");
        socket.Failed += events.Add;
        socket.MessageReceived += frame => frames.Enqueue(Encoding.UTF8.GetString(frame));
        async Task<string> Next(KeyPair keys)
        {
            await WaitUntil(() =>
            {
                socket.Dispatch();
                return frames.Count > 0;
            });
            return keys.Decrypt(frames.Dequeue());
        }

        Assert.Equal(SocketState.Closed, socket.State);
        var ended = socket.Connect();
        await WaitUntil(() => socket.State == SocketState.Open);
        string save = TestWorld.Save(1, 1, $", \"x\": \"{new string('x', 1_000_000)}\"");
        await socket.SendText(server.LoginKeys.Encrypt($$$"""{"type":"Login","data":{"token":"{{{token}}}","save_data":{{{save}}}}}"""));
        var login = JsonNode.Parse(await Next(server.LoginKeys))!["data"]!;
        var keys = new KeyPair(login["encryption_key"]!.ToString(), login["encryption_iv"]!.ToString());
        await socket.SendText(keys.Encrypt("""{"type":"Ping","data":null}"""));
        Assert.Equal("""{"type":"Pong","data":null}""", await Next(keys));
        Assert.False(ended.IsCompleted);

        await new ServerConsole(server).Execute($"kick {await server.Queue.Ask(() => server.Sessions.Players.Single())}");

        Assert.StartsWith("""{"type":"Kick",""", await Next(keys));
        await ended.WaitAsync(timeout);
        socket.Dispatch();
        Assert.Equal(["open", "closed 1000"], events);

        // The same socket can connect again, and can close the connection itself.
        ended = socket.Connect();
        await WaitUntil(() => socket.State == SocketState.Open);
        await socket.Close().WaitAsync(timeout);
        Assert.True(ended.IsCompleted);
    }

    /// <summary>The game only reconnects if the socket is closed.</summary>
    [Fact]
    public void Socket_is_closed_even_if_both_sides_end_the_connection_simultaneously()
    {
        for (int i = 0; i < 200; i++)
        {
            var socket = new TlsSocket(invitation);
            var ended = socket.Connect();
            while (!ended.IsCompleted)
                socket.Abort();
            Assert.Equal(SocketState.Closed, socket.State);
        }
    }

    [Fact]
    public async Task Server_with_another_certificate_is_rejected()
    {
        var socket = new TlsSocket(invitation with { Fingerprint = new string('0', 64) });
        string failure = "";
        socket.Failed += text => failure = text;

        await socket.Connect().WaitAsync(timeout);
        socket.Dispatch();

        Assert.NotEqual("", failure);
        Assert.Equal(SocketState.Closed, socket.State);
    }

    [Theory]
    [InlineData("GET / HTTP/1.1\r\nHost: x\r\n\r\n", "426")]
    [InlineData("GET / HTTP/1.1\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\nOrigin: https://page.example\r\n\r\n", "403")]
    [InlineData("POST /services/configuration HTTP/1.1\r\nOrigin: https://page.example\r\nContent-Length: 2\r\n\r\n{}", "403")]
    [InlineData("POST /services/configuration HTTP/1.1\r\nContent-Length: 99999999\r\n\r\n{}", "413")]
    [InlineData("nonsense\r\n\r\n", "400")]
    [InlineData("9000 bytes", "400")]
    public async Task Invalid_http_requests_are_rejected(string request, string status)
    {
        await using var stream = await OpenTls();

        await stream.WriteAsync(Encoding.Latin1.GetBytes(request == "9000 bytes" ? "GET / HTTP/1.1\r\nX: " + new string('x', 9000) : request));

        using var answer = new StreamReader(stream);
        Assert.StartsWith($"HTTP/1.1 {status}", await answer.ReadLineAsync().WaitAsync(timeout));
    }

    [Theory]
    [InlineData(WebSocketMessageType.Binary, 10)]
    [InlineData(WebSocketMessageType.Text, (8 << 20) + 1)]
    public async Task Binary_and_oversized_messages_close_connection(WebSocketMessageType type, int size)
    {
        using var socket = await OpenWebSocket();

        // The server may close the connection before everything has been sent.
        await Record.ExceptionAsync(() => socket.SendAsync(new byte[size], type, true, default));

        await AssertCloses(socket);
    }

    [Theory]
    [InlineData("no TLS")]
    [InlineData("no request")]
    [InlineData("no login")]
    public async Task Silent_connections_are_closed(string stage)
    {
        var time = new FakeTimeProvider(DateTimeOffset.UtcNow);
        using var waiting = GameServer.Start(new ServerOptions { Time = time });
        using var client = new TcpClient();
        await client.ConnectAsync(waiting.Invitation!.Host, waiting.Invitation.Port);
        Stream stream = client.GetStream();
        if (stage != "no TLS")
            stream = await Secure(stream);
        if (stage == "no login")
        {
            await stream.WriteAsync(
                "GET / HTTP/1.1\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n"u8.ToArray());
            Assert.NotEqual(0, await stream.ReadAsync(new byte[1000]));
        }

        var end = Record.ExceptionAsync(async () => Assert.Equal(0, await stream.ReadAsync(new byte[1000])));
        await WaitUntil(() =>
        {
            time.Advance(TimeSpan.FromSeconds(1));
            return end.IsCompleted;
        });

        Assert.True(await end is null or IOException);
    }

    [Fact]
    public async Task Server_survives_random_data()
    {
        const int attempts = 60;
        var random = new Random(20260101);
        string token = await server.Queue.Ask(() => server.Tokens.Issue(server.Accounts.Create().Player));

        for (int i = 0; i < attempts; i++)
        {
            byte[] noise = new byte[random.Next(1, 2000)];
            random.NextBytes(noise);
            if (i % 3 == 0)
            {
                // Raw bytes instead of TLS.
                using var client = new TcpClient();
                await client.ConnectAsync(invitation.Host, invitation.Port);
                await client.GetStream().WriteAsync(noise);
                continue;
            }
            using var socket = await OpenWebSocket();
            string text = i % 3 == 1 ? Convert.ToBase64String(noise) : server.LoginKeys.Encrypt(DamagedLogin(random, token));
            await Record.ExceptionAsync(() => socket.SendAsync(Encoding.ASCII.GetBytes(text), WebSocketMessageType.Text, true, default));
            socket.Abort();
        }

        using var after = await OpenWebSocket();
        await after.SendAsync(
            Encoding.ASCII.GetBytes(server.LoginKeys.Encrypt($$$"""{"type":"Login","data":{"token":"{{{token}}}"}}""")),
            WebSocketMessageType.Text, true, default);
        byte[] answer = new byte[64 << 10];
        var received = await after.ReceiveAsync(answer, default).WaitAsync(timeout);
        Assert.Contains("LoginSuccess", server.LoginKeys.Decrypt(Encoding.ASCII.GetString(answer, 0, received.Count)));
        Assert.DoesNotContain(log, line => line.Contains("failed:"));
    }

    [Fact]
    public void Server_uses_another_port_if_its_own_is_taken()
    {
        using var second = GameServer.Start(new ServerOptions());

        Assert.NotEqual(invitation.Port, second.Invitation!.Port);
        Assert.True(ServerInvitation.TryParse($" {invitation}\n", out var read));
        Assert.Equal(invitation, read);
        Assert.False(ServerInvitation.TryParse("wss://host:9002/#short.key.iv", out _));
    }

    [Fact]
    public void Server_for_others_requires_own_keys()
    {
        var refusal = Assert.Throws<ServerStartException>(() =>
        {
            server.Dispose();
            GameServer.Start(new ServerOptions { DataFolder = folder.FullName, Listen = new IPEndPoint(IPAddress.Any, 0) });
        });

        Assert.Contains("loginKey", refusal.Message);
    }

    private static string DamagedLogin(Random random, string token)
    {
        char[] packet = $$$"""{"type":"Login","data":{"token":"{{{token}}}","save_data":{{{TestWorld.Save(1, 1)}}},"reconnect_token":null}}""".ToCharArray();
        for (int i = 0; i < 3; i++)
            packet[random.Next(packet.Length)] = (char)random.Next(32, 127);
        return new string(packet);
    }

    private static async Task WaitUntil(Func<bool> condition)
    {
        var end = DateTime.UtcNow + timeout;
        while (!condition())
        {
            Assert.True(DateTime.UtcNow < end, "The condition wasn't met in time.");
            await Task.Delay(1);
        }
    }

    private static async Task AssertCloses(WebSocket socket)
    {
        byte[] buffer = new byte[100];
        var end = await Record.ExceptionAsync(async () =>
        {
            var received = await socket.ReceiveAsync(buffer, default).WaitAsync(timeout);
            Assert.Equal(WebSocketMessageType.Close, received.MessageType);
        });
        Assert.True(end is null or WebSocketException, end?.ToString());
    }

    private async Task<SslStream> OpenTls()
    {
        var client = new TcpClient();
        await client.ConnectAsync(invitation.Host, invitation.Port);
        return await Secure(client.GetStream());
    }

    private static async Task<SslStream> Secure(Stream stream)
    {
        var tls = new SslStream(stream, false, (_, _, _, _) => true);
        await tls.AuthenticateAsClientAsync("server");
        return tls;
    }

    private async Task<ClientWebSocket> OpenWebSocket()
    {
        var socket = new ClientWebSocket();
        socket.Options.RemoteCertificateValidationCallback = (_, _, _, _) => true;
        await socket.ConnectAsync(invitation.Endpoint, default).WaitAsync(timeout);
        return socket;
    }
}
