using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Server;

/// <summary>A websocket's two halves: a reader that hands over one frame at a time, and an ordered send queue.</summary>
internal sealed class SocketTransport(WebSocket socket, string peer, TimeProvider time) : ITransport
{
    public const int MostFrameBytes = 8 << 20;
    private const int MostWaitingBytes = 16 << 20;
    private static readonly TimeSpan goodbyeTime = TimeSpan.FromSeconds(2);

    private readonly Channel<string> leaving = Channel.CreateUnbounded<string>(new UnboundedChannelOptions { SingleReader = true });
    private readonly CancellationTokenSource dropped = new();
    private int waitingBytes;

    public string Peer => peer;

    public bool Send(string frame)
    {
        if (Interlocked.Add(ref waitingBytes, frame.Length) > MostWaitingBytes)
            Drop();
        return !dropped.IsCancellationRequested && leaving.Writer.TryWrite(frame);
    }

    public void Close() => leaving.Writer.TryComplete();

    public void Drop()
    {
        leaving.Writer.TryComplete();
        dropped.Cancel();
    }

    /// <summary>Runs both halves until the connection has ended. The receiver answers how long the next frame may take.</summary>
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
            // The line is gone, or the other side has been silent for too long.
        }
        finally
        {
            Drop();
            socket.Dispose();
        }
    }

    private async Task SendAll()
    {
        await foreach (string frame in leaving.Reader.ReadAllAsync(dropped.Token).ConfigureAwait(false))
        {
            await socket.SendAsync(Encoding.ASCII.GetBytes(frame), WebSocketMessageType.Text, true, dropped.Token).ConfigureAwait(false);
            Interlocked.Add(ref waitingBytes, -frame.Length);
        }
        if (socket.State is WebSocketState.Open or WebSocketState.CloseReceived)
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, dropped.Token).ConfigureAwait(false);
        dropped.CancelAfter(goodbyeTime);
    }

    private async Task ReceiveAll(TimeSpan patience, Func<string, Task<TimeSpan>> receive)
    {
        var frame = new MemoryStream();
        byte[] buffer = new byte[16 << 10];
        while (true)
        {
            using var silence = new CancellationTokenSource(patience, time);
            using var end = CancellationTokenSource.CreateLinkedTokenSource(dropped.Token, silence.Token);
            ValueWebSocketReceiveResult part;
            do
            {
                part = await socket.ReceiveAsync(buffer.AsMemory(), end.Token).ConfigureAwait(false);
                frame.Write(buffer, 0, part.Count);
            }
            while (!part.EndOfMessage && frame.Length <= MostFrameBytes);
            if (part.MessageType != WebSocketMessageType.Text || frame.Length > MostFrameBytes)
                return;
            patience = await receive(Encoding.UTF8.GetString(frame.GetBuffer(), 0, (int)frame.Length)).ConfigureAwait(false);
            frame.SetLength(0);
            if (frame.Capacity > buffer.Length)
                frame.Capacity = buffer.Length;
        }
    }
}
