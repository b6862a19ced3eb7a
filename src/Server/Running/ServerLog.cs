namespace Server;

/// <summary>Writes one line per event. Never log tokens, keys, saves or receipts.</summary>
public sealed class ServerLog(Action<string>? write)
{
    private readonly Lock gate = new();

    public void Write(string line)
    {
        lock (gate)
            write?.Invoke(line);
    }
}
