using System.Collections.Concurrent;
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Security.Authentication;
using System.Security.Cryptography.X509Certificates;

namespace Server;

/// <summary>
/// Accepts connections from the network. Each one starts with TLS and an HTTP request, which either opens a WebSocket or calls the online
/// services.
/// </summary>
internal sealed class Listener : IDisposable
{
    private const int MaxConnectionsPerGuest = 8;
    private static readonly TimeSpan openingTimeout = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan retryDelay = TimeSpan.FromMilliseconds(100);

    private readonly GameServer server;
    private readonly X509Certificate2 certificate;
    private readonly TcpListener socket;
    private readonly CancellationTokenSource stop = new();
    private readonly ConcurrentDictionary<IPAddress, int> connections = new();

    /// <param name="orAnyPort">Whether to use any free port if the one in the address is taken.</param>
    public Listener(GameServer server, X509Certificate2 certificate, IPEndPoint address, bool orAnyPort)
    {
        this.server = server;
        this.certificate = certificate;
        socket = Open(address, orAnyPort);
        _ = Accept();
    }

    public IPEndPoint Address => (IPEndPoint)socket.LocalEndpoint;

    public void Dispose()
    {
        stop.Cancel();
        socket.Dispose();
    }

    private static TcpListener Open(IPEndPoint address, bool orAnyPort)
    {
        var listener = new TcpListener(address);
        try
        {
            listener.Start();
            return listener;
        }
        catch (SocketException e) when (orAnyPort && e.SocketErrorCode == SocketError.AddressAlreadyInUse)
        {
            return Open(new IPEndPoint(address.Address, 0), orAnyPort: false);
        }
        catch (SocketException e)
        {
            throw new ServerStartException($"The server can't listen on {address}: {e.Message}");
        }
    }

    private async Task Accept()
    {
        while (!stop.IsCancellationRequested)
        {
            try
            {
                var client = await socket.AcceptTcpClientAsync(stop.Token).ConfigureAwait(false);
                _ = Serve(client);
            }
            catch (SocketException e)
            {
                server.Log.Write($"A connection couldn't be accepted: {e.Message}");
                await Task.Delay(retryDelay).ConfigureAwait(false);
            }
            catch (Exception e) when (e is OperationCanceledException or ObjectDisposedException)
            {
                return;
            }
        }
    }

    private async Task Serve(TcpClient client)
    {
        var peer = ((IPEndPoint)client.Client.RemoteEndPoint!).Address;
        using var closing = client;
        int open = connections.AddOrUpdate(peer, 1, (_, count) => count + 1);
        try
        {
            if ((IPAddress.IsLoopback(peer) || open <= MaxConnectionsPerGuest) && !server.Faults.Has("server", "refuse"))
                await Serve(client, peer.ToString()).ConfigureAwait(false);
        }
        catch (Exception e) when (e is IOException or AuthenticationException or OperationCanceledException or WebSocketException)
        {
            // The client has left, was too slow, or doesn't speak the protocol.
        }
        catch (Exception e)
        {
            server.Log.Write($"A connection failed: {e}");
        }
        finally
        {
            connections.AddOrUpdate(peer, 0, (_, count) => count - 1);
            connections.TryRemove(new KeyValuePair<IPAddress, int>(peer, 0));
        }
    }

    private async Task Serve(TcpClient client, string peer)
    {
        client.NoDelay = true;
        using var timeout = new CancellationTokenSource(openingTimeout, server.Time);
        using var opening = CancellationTokenSource.CreateLinkedTokenSource(stop.Token, timeout.Token);
        await using var secure = new SslStream(client.GetStream());
        await secure.AuthenticateAsServerAsync(new SslServerAuthenticationOptions { ServerCertificate = certificate }, opening.Token)
            .ConfigureAwait(false);
        var head = await HttpHead.Read(secure, opening.Token).ConfigureAwait(false);
        if (server.Faults.Has("server", "hang"))
            await Task.Delay(Timeout.InfiniteTimeSpan, opening.Token).ConfigureAwait(false);

        // Browsers send an Origin header, but the game doesn't. This rejects web pages that the player has open.
        if (head is not null && head["Origin"] is null && ServiceRequests.IsFor(head))
        {
            await ServiceRequests.Answer(server, head, secure, peer, opening.Token).ConfigureAwait(false);
            return;
        }
        if (head is null || head["Origin"] is not null || head.WebSocketAccept is not { } accept)
        {
            string status = head is null ? "400 Bad Request" : head["Origin"] is not null ? "403 Forbidden" : "426 Upgrade Required";
            await secure.WriteAsync(HttpHead.Answer(status, "Connection: close", "Content-Length: 0"), opening.Token).ConfigureAwait(false);
            return;
        }
        await secure.WriteAsync(
            HttpHead.Answer("101 Switching Protocols", "Upgrade: websocket", "Connection: Upgrade", "Sec-WebSocket-Accept: " + accept),
            opening.Token).ConfigureAwait(false);
        using var webSocket = WebSocket.CreateFromStream(secure, new WebSocketCreationOptions { IsServer = true });
        await server.Attend(new SocketTransport(webSocket, peer, server.Time)).ConfigureAwait(false);
    }
}
