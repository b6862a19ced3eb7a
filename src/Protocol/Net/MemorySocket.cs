using System.Collections.Concurrent;
using System.Text;

namespace Protocol;

/// <summary>
/// The carrier inside one process, for tests: nothing runs on its own. The server answers when its owner pumps it, the game hears it
/// when it dispatches. <see cref="GameSocket.Abort"/> is a dropped line; a server that is not pumped is a slow one.
/// </summary>
/// <param name="knock">How the server is told of a new connection.</param>
public sealed class MemorySocket(Action<MemoryLink> knock) : GameSocket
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
        knock(link);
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

    internal void Hear(string frame) => NoteMessage(Encoding.UTF8.GetBytes(frame));

    internal void HearOpened() => NoteOpened();

    internal void HearClosed(int code, string? failure)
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
            socket.HearOpened();
        }
    }

    public bool TryTake(out string frame) => ToServer.TryDequeue(out frame!);

    /// <summary>False when the game has already gone.</summary>
    public bool Send(string frame)
    {
        lock (gate)
        {
            if (State != SocketState.Open)
                return false;
            socket.Hear(frame);
            return true;
        }
    }

    /// <summary>Ends the connection for both ends; frames already sent are still heard.</summary>
    public void End(int code, string? failure = null)
    {
        lock (gate)
        {
            if (State == SocketState.Closed)
                return;
            State = SocketState.Closed;
        }
        socket.HearClosed(code, failure);
    }
}
