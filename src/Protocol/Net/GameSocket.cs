using System.Collections.Concurrent;

namespace Protocol;

public enum SocketState
{
    Connecting,
    Open,
    Closing,

    /// <summary>Also the state before the first connection.</summary>
    Closed,
}

/// <summary>
/// The game's end of the connection to the game server: <see cref="TlsSocket"/> over the network, or <see cref="MemorySocket"/> to a server
/// in the same process.
/// <para>
/// Events are queued until the owner calls <see cref="Dispatch"/>, which raises them in order on the owner's thread. Without these calls
/// the socket raises no events. It can connect again after it has closed.
/// </para>
/// </summary>
public abstract class GameSocket
{
    public const int NormalClose = 1000;
    public const int LostConnection = 1006;

    private readonly ConcurrentQueue<Action> pendingEvents = new();

    public event Action? Opened;

    /// <summary>Raised when a text message has arrived. Argument: its UTF-8 bytes.</summary>
    public event Action<byte[]>? MessageReceived;

    public event Action<string>? Failed;

    /// <summary>Raised when the connection has ended or an attempt to connect has failed. Argument: the close code.</summary>
    public event Action<int>? Closed;

    public abstract SocketState State { get; }

    /// <summary>Connects to the server. The task completes when the attempt has failed or the connection has ended, and never throws.</summary>
    public abstract Task Connect();

    /// <summary>Sends a text message. Can be called from any thread.</summary>
    public abstract Task SendText(string text);

    /// <summary>Closes the connection and gives the server a moment to confirm.</summary>
    public abstract Task Close();

    /// <summary>Ends the connection or the attempt to connect immediately, without notifying the server.</summary>
    public abstract void Abort();

    /// <summary>Raises the events that have been queued since the last call.</summary>
    public void Dispatch()
    {
        for (int due = pendingEvents.Count; due > 0 && pendingEvents.TryDequeue(out var raise); due--)
            raise();
    }

    protected void NoteOpened() => pendingEvents.Enqueue(() => Opened?.Invoke());

    protected void NoteMessage(byte[] frame) => pendingEvents.Enqueue(() => MessageReceived?.Invoke(frame));

    protected void NoteFailed(string message) => pendingEvents.Enqueue(() => Failed?.Invoke(message));

    protected void NoteClosed(int code) => pendingEvents.Enqueue(() => Closed?.Invoke(code));
}
