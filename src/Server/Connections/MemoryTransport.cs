namespace Server;

/// <summary>The server's end of a test's connection.</summary>
internal sealed class MemoryTransport(MemoryLink link) : ITransport
{
    public string Peer => "memory";

    public bool Send(string frame) => link.Send(frame);

    public void Close() => link.End(GameSocket.NormalClose);

    public void Drop() => link.End(GameSocket.LostConnection);
}
