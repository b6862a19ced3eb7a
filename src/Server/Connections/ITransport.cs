namespace Server;

/// <summary>What carries a connection's frames: a socket, or the memory pair of a test.</summary>
internal interface ITransport
{
    /// <summary>Who is at the other end, for limits and the log.</summary>
    string Peer { get; }

    /// <summary>Hands a frame over, in order. False when the other side is gone.</summary>
    bool Send(string frame);

    /// <summary>Ends the connection behind the frames already handed over.</summary>
    void Close();

    /// <summary>Ends the connection at once.</summary>
    void Drop();
}
