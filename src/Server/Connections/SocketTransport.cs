using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Server;

/// <summary>Reads and writes a WebSocket. Messages are received one at a time, and sent from a queue.</summary>
internal sealed class SocketTransport(WebSocket socket, string peer, TimeProvider time) : ITransport
{
    public const int MaxMessageBytes = 8 << 20;
    private const int MaxQueuedBytes = 16 << 20;
    private static readonly TimeSpan closeTimeout = TimeSpan.FromSeconds(2);

    private readonly Channel<string> outgoing = Channel.CreateUnbounded<string>(new UnboundedChannelOptions { SingleReader = true });
    private readonly CancellationTokenSource dropped = new();
    private int queuedBytes;

    public string Peer => peer;

    public bool Send(string frame)
    {
        if (Interlocked.Add(ref queuedBytes, frame.Length) > MaxQueuedBytes)
            Drop();
        return !dropped.IsCancellationRequested && outgoing.Writer.TryWrite(frame);
    }

    public void Close() => outgoing.Writer.TryComplete();

    public void Drop()
    {
        outgoing.Writer.TryComplete();
        dropped.Cancel();
    }

    /// <summary>
    /// Sends and receives until the connection has ended. <paramref name="receive"/> handles a message and returns how long to wait for the
    /// next one.
    /// </summary>
    public async Task Run(TimeSpan firstFrameTime, Func<string, Task<TimeSpan>> receive)
    {
        var sending = SendAll();
        try
        {
            await ReceiveAll(firstFrameTime, receive).ConfigureAwait(false);
            Close();
            await sending.ConfigureAwait(false);
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException or IOException)
        {
            // The connection was lost, or the client was silent for too long.
        }
        finally
        {
            Drop();
            socket.Dispose();
        }
    }

    private async Task SendAll()
    {
        await foreach (string frame in outgoing.Reader.ReadAllAsync(dropped.Token).ConfigureAwait(false))
        {
            await socket.SendAsync(Encoding.ASCII.GetBytes(frame), WebSocketMessageType.Text, true, dropped.Token).ConfigureAwait(false);
            Interlocked.Add(ref queuedBytes, -frame.Length);
        }
        if (socket.State is WebSocketState.Open or WebSocketState.CloseReceived)
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, dropped.Token).ConfigureAwait(false);
        dropped.CancelAfter(closeTimeout);
    }

    private async Task ReceiveAll(TimeSpan timeout, Func<string, Task<TimeSpan>> receive)
    {
        var frame = new MemoryStream();
        byte[] buffer = new byte[16 << 10];
        while (true)
        {
            using var silence = new CancellationTokenSource(timeout, time);
            using var end = CancellationTokenSource.CreateLinkedTokenSource(dropped.Token, silence.Token);
            ValueWebSocketReceiveResult part;
            do
            {
                part = await socket.ReceiveAsync(buffer.AsMemory(), end.Token).ConfigureAwait(false);
                frame.Write(buffer, 0, part.Count);
            }
            while (!part.EndOfMessage && frame.Length <= MaxMessageBytes);
            if (part.MessageType != WebSocketMessageType.Text || frame.Length > MaxMessageBytes)
                return;
            timeout = await receive(Encoding.UTF8.GetString(frame.GetBuffer(), 0, (int)frame.Length)).ConfigureAwait(false);
            frame.SetLength(0);
            if (frame.Capacity > buffer.Length)
                frame.Capacity = buffer.Length;
        }
    }
}
