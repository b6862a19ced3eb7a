namespace Server;

/// <summary>Carries the messages of a connection within the process.</summary>
internal sealed class MemoryTransport(MemoryLink link) : ITransport
{
    public string Peer => "memory";

    public bool Send(string frame) => link.Send(frame);

    public void Close() => link.End(GameSocket.NormalClose);

    public void Drop() => link.End(GameSocket.LostConnection);
}
