namespace Server;

/// <summary>Carries the messages of a connection, over a WebSocket or within the process.</summary>
internal interface ITransport
{
    /// <summary>Identifies the client in the log.</summary>
    string Peer { get; }

    /// <summary>Sends a message after all previous ones. Returns false if the connection has ended.</summary>
    bool Send(string frame);

    /// <summary>Ends the connection after all messages have been sent.</summary>
    void Close();

    /// <summary>Ends the connection immediately.</summary>
    void Drop();
}
