namespace Server;

/// <summary>
/// Simulated failures for tests and testers. Each service can have one at a time. The server console's <c>fail</c> command uses the same
/// names.
/// </summary>
public sealed class Faults
{
    private static readonly Dictionary<string, string[]> faultNames = new()
    {
        // Some of these need a value: "slow" the milliseconds, "login" a message, "mute" the name or number of a request, and "error" the
        // same, optionally followed by a message.
        ["server"] = ["drop", "refuse", "hang", "slow", "version", "login", "badkey", "mute", "error"],

        // These need the name of a page.
        ["features"] = ["false", "missing", "text"],
        ["sign-in"] =
        [
            "initialization", "authentication", "request", "expired", "no-session", "platform-unavailable", "platform-error",
            "platform-without-result", "social-missing", "social-error", "social-cancelled", "social-empty", "social-without-token",
            "deletion", "no-creation-date",
        ],
        ["cloud"] = ["not-authorized", "request", "no-answer", "broken-base64", "broken-save", "broken-item"],
        ["configuration"] = ["status", "exception", "no-answer", "wrong-type"],
        ["store"] = ["never-ready", "initialization", "cancelled", "failed", "late", "twice", "broken-receipt"],
        ["videos"] = ["initialization", "none", "capped", "show", "no-reward", "late-reward"],
        ["notifications"] = ["denied", "scheduling"],
    };

    private readonly Lock gate = new();
    private readonly Dictionary<string, (string Mode, string Text)> active = [];

    public static string Usage => string.Join(Environment.NewLine, faultNames.Select(service => $"{service.Key}: {string.Join(", ", service.Value)}"));

    public bool Any
    {
        get
        {
            lock (gate)
                return active.Count > 0;
        }
    }

    public void Set(string service, string mode, string text = "")
    {
        if (!faultNames.TryGetValue(service, out string[]? modes) || !modes.Contains(mode))
            throw new ArgumentException($"There is no failure \"{service} {mode}\". Type \"fail\" for a list.");
        lock (gate)
            active[service] = (mode, text);
    }

    public void Clear(string service)
    {
        lock (gate)
            active.Remove(service);
    }

    public void Clear()
    {
        lock (gate)
            active.Clear();
    }

    internal bool Has(string service, string mode) => TextOf(service, mode) is not null;

    /// <summary>Returns the text that was given with a failure, or null if the failure isn't active.</summary>
    internal string? TextOf(string service, string mode)
    {
        lock (gate)
            return active.TryGetValue(service, out var set) && set.Mode == mode ? set.Text : null;
    }
}
