using System.Collections.Concurrent;

namespace Protocol;

public enum SocketState
{
    Connecting,
    Open,
    Closing,

    /// <summary>Also before the first connect.</summary>
    Closed,
}

/// <summary>
/// The game's end of its connection to the game server. Two carriers exist: <see cref="TlsSocket"/> over the network and
/// <see cref="MemorySocket"/> to a server in the same process.
/// <para>
/// Everything that happens on the connection waits, in order, until the owner calls <see cref="Dispatch"/>; so all events come on the
/// owner's thread, and a socket that is no longer dispatched is silent. The same socket can connect again after it has closed.
/// </para>
/// </summary>
public abstract class GameSocket
{
    public const int NormalClose = 1000;
    public const int LostConnection = 1006;

    private readonly ConcurrentQueue<Action> happened = new();

    public event Action? Opened;

    /// <summary>The UTF-8 bytes of one text frame.</summary>
    public event Action<byte[]>? MessageReceived;

    public event Action<string>? Failed;

    /// <summary>The connection has ended, or an attempt has failed; with the close code.</summary>
    public event Action<int>? Closed;

    public abstract SocketState State { get; }

    /// <summary>Completes, always without an error, when the attempt fails or when the opened connection ends.</summary>
    public abstract Task Connect();

    /// <summary>Completes when the frame is handed over. Any thread may send.</summary>
    public abstract Task SendText(string text);

    /// <summary>Says goodbye and waits for the other side's.</summary>
    public abstract Task Close();

    /// <summary>Ends the connection or the attempt at once, without a goodbye.</summary>
    public abstract void Abort();

    /// <summary>Raises the events of everything that has happened since the last call.</summary>
    public void Dispatch()
    {
        for (int due = happened.Count; due > 0 && happened.TryDequeue(out var raise); due--)
            raise();
    }

    protected void NoteOpened() => happened.Enqueue(() => Opened?.Invoke());

    protected void NoteMessage(byte[] frame) => happened.Enqueue(() => MessageReceived?.Invoke(frame));

    protected void NoteFailed(string message) => happened.Enqueue(() => Failed?.Invoke(message));

    protected void NoteClosed(int code) => happened.Enqueue(() => Closed?.Invoke(code));
}
