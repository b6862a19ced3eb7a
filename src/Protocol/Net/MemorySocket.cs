using System.Collections.Concurrent;
using System.Text;

namespace Protocol;

/// <summary>
/// A connection to a server in the same process, without background threads. The server answers when its owner calls <c>Pump</c>, and the
/// game receives the answers when it calls <see cref="GameSocket.Dispatch"/>. In tests, <see cref="GameSocket.Abort"/> simulates a lost
/// connection, and a server that isn't pumped simulates a slow one.
/// </summary>
/// <param name="connectToServer">Passes the server its end of a new connection.</param>
public sealed class MemorySocket(Action<MemoryLink> connectToServer) : GameSocket
{
    private MemoryLink? link;
    private TaskCompletionSource ended = new();

    public override SocketState State => link?.State ?? SocketState.Closed;

    public override Task Connect()
    {
        if (State != SocketState.Closed)
            return ended.Task;
        ended = new TaskCompletionSource();
        link = new MemoryLink(this);
        var attempt = ended.Task;
        connectToServer(link);
        return attempt;
    }

    public override Task SendText(string text)
    {
        if (link is not { State: SocketState.Open } open)
            return Task.FromException(new InvalidOperationException("WebSocket is not open."));
        open.ToServer.Enqueue(text);
        return Task.CompletedTask;
    }

    public override Task Close()
    {
        link?.End(NormalClose);
        return Task.CompletedTask;
    }

    public override void Abort() => link?.End(LostConnection);

    internal void ReceiveFrame(string frame) => NoteMessage(Encoding.UTF8.GetBytes(frame));

    internal void OnOpened() => NoteOpened();

    internal void OnClosed(int code, string? failure)
    {
        if (failure is not null)
            NoteFailed(failure);
        NoteClosed(code);
        ended.TrySetResult();
    }
}

/// <summary>The server's end of a <see cref="MemorySocket"/>.</summary>
public sealed class MemoryLink
{
    private readonly MemorySocket socket;
    private readonly Lock gate = new();

    internal MemoryLink(MemorySocket socket) => this.socket = socket;

    public SocketState State { get; private set; } = SocketState.Connecting;

    internal ConcurrentQueue<string> ToServer { get; } = new();

    public void Open()
    {
        lock (gate)
        {
            if (State != SocketState.Connecting)
                return;
            State = SocketState.Open;
            socket.OnOpened();
        }
    }

    public bool TryTake(out string frame) => ToServer.TryDequeue(out frame!);

    /// <summary>Sends a message. Returns false if the connection isn't open.</summary>
    public bool Send(string frame)
    {
        lock (gate)
        {
            if (State != SocketState.Open)
                return false;
            socket.ReceiveFrame(frame);
            return true;
        }
    }

    /// <summary>Ends the connection for both sides. Messages that have already been sent still arrive.</summary>
    public void End(int code, string? failure = null)
    {
        lock (gate)
        {
            if (State == SocketState.Closed)
                return;
            State = SocketState.Closed;
        }
        socket.OnClosed(code, failure);
    }
}
