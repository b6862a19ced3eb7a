using System.Net.WebSockets;
using System.Text;

namespace Protocol;

/// <summary>A connection over the network: a secure WebSocket that accepts only the certificate named in the invitation.</summary>
public sealed class TlsSocket(ServerInvitation invitation) : GameSocket
{
    /// <summary>Maximum size of a message. The largest one is the answer to a login, which can contain a whole save.</summary>
    private const int MaxFrameBytes = 16 << 20;
    private static readonly TimeSpan closeTimeout = TimeSpan.FromSeconds(2);

    private readonly ServerInvitation server = invitation;
    private readonly Lock gate = new();
    private Connection? current;

    public override SocketState State => current?.State ?? SocketState.Closed;

    public override Task Connect()
    {
        lock (gate)
        {
            if (current is { State: not SocketState.Closed } running)
                return running.Ended;
            current = new Connection(this);
            return current.Ended;
        }
    }

    public override Task SendText(string text) =>
        current?.Send(text) ?? Task.FromException(new InvalidOperationException("WebSocket is not open."));

    public override Task Close() => current?.Close() ?? Task.CompletedTask;

    public override void Abort() => current?.Abort();

    private sealed class Connection
    {
        private readonly TlsSocket owner;
        private readonly ClientWebSocket socket = new();
        private readonly CancellationTokenSource stop = new();
        private readonly SemaphoreSlim sending = new(1);
        private volatile SocketState state = SocketState.Connecting;

        public Connection(TlsSocket owner)
        {
            this.owner = owner;
            socket.Options.Proxy = null;
            socket.Options.RemoteCertificateValidationCallback = (_, certificate, _, _) => owner.server.Invites(certificate);
            Ended = Task.Run(Run);
        }

        public SocketState State => state;

        public Task Ended { get; }

        public async Task Send(string text)
        {
            byte[] frame = Encoding.UTF8.GetBytes(text);
            await sending.WaitAsync(stop.Token).ConfigureAwait(false);
            try
            {
                await socket.SendAsync(frame, WebSocketMessageType.Text, true, stop.Token).ConfigureAwait(false);
            }
            finally
            {
                sending.Release();
            }
        }

        public async Task Close()
        {
            bool wasOpen = state == SocketState.Open;
            if (!StartClosing())
                return;
            try
            {
                if (wasOpen)
                {
                    using var timeout = new CancellationTokenSource(closeTimeout);
                    await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, timeout.Token).ConfigureAwait(false);
                    await Ended.WaitAsync(timeout.Token).ConfigureAwait(false);
                }
            }
            catch (Exception e) when (e is WebSocketException or OperationCanceledException or InvalidOperationException)
            {
                // The server is gone or doesn't answer. The connection ends without its confirmation.
            }
            Abort();
            await Ended.ConfigureAwait(false);
        }

        public void Abort()
        {
            StartClosing();
            stop.Cancel();
        }

        /// <summary>Changes the state unless the connection has already ended. Returns whether it has changed.</summary>
        private bool StartClosing()
        {
            // If the server ended the connection between the check and the change, the state would never become Closed.
            lock (owner.gate)
            {
                if (state == SocketState.Closed)
                    return false;
                state = SocketState.Closing;
                return true;
            }
        }

        private async Task Run()
        {
            int code = LostConnection;
            try
            {
                await socket.ConnectAsync(owner.server.Endpoint, stop.Token).ConfigureAwait(false);
                if (Interlocked.CompareExchange(ref state, SocketState.Open, SocketState.Connecting) == SocketState.Connecting)
                    owner.NoteOpened();
                code = await Receive().ConfigureAwait(false);
            }
            catch (OperationCanceledException) when (stop.IsCancellationRequested)
            {
                // The owner has aborted the connection.
            }
            catch (Exception e)
            {
                owner.NoteFailed(e.InnerException?.Message ?? e.Message);
            }
            finally
            {
                lock (owner.gate)
                {
                    state = SocketState.Closed;
                    owner.NoteClosed(code);
                }
                await stop.CancelAsync().ConfigureAwait(false);
                socket.Dispose();
            }
        }

        private async Task<int> Receive()
        {
            var frame = new MemoryStream();
            byte[] buffer = new byte[16 << 10];
            while (true)
            {
                var part = await socket.ReceiveAsync(buffer.AsMemory(), stop.Token).ConfigureAwait(false);
                if (part.MessageType == WebSocketMessageType.Close)
                {
                    int code = (int?)socket.CloseStatus ?? NormalClose;
                    if (socket.State == WebSocketState.CloseReceived)
                        await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, stop.Token).ConfigureAwait(false);
                    return code;
                }
                if (frame.Length + part.Count > MaxFrameBytes)
                    throw new InvalidDataException("The server sent a frame that is too large.");
                frame.Write(buffer, 0, part.Count);
                if (!part.EndOfMessage)
                    continue;
                owner.NoteMessage(frame.ToArray());
                frame.SetLength(0);
            }
        }
    }
}
