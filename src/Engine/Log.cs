namespace Engine;

public enum LogLevel
{
    Info,
    Warning,
    Error,
}

/// <summary>The engine's log. Tests read <see cref="Entries"/>, and the program prints what it receives from <see cref="Written"/>.</summary>
public static class Log
{
    private const int MaxEntries = 2000;
    private static readonly Lock gate = new();
    private static readonly List<(LogLevel Level, string Text)> entries = [];

    // Any thread can raise these two. Event is only made for the game's own thread.
    public static event Action<LogLevel, string>? Written;

    /// <summary>Raised when an exception has been logged, for crash reports.</summary>
    public static event Action<Exception>? ExceptionWritten;

    /// <summary>The most recent lines, oldest first.</summary>
    public static (LogLevel Level, string Text)[] Entries
    {
        get
        {
            lock (gate)
                return [.. entries];
        }
    }

    public static void Info(string text) => Write(LogLevel.Info, text);

    public static void Warning(string text) => Write(LogLevel.Warning, text);

    public static void Error(string text) => Write(LogLevel.Error, text);

    public static void Exception(Exception exception, object? source = null)
    {
        Write(LogLevel.Error, source is null ? exception.ToString() : $"{source}: {exception}");
        ExceptionWritten?.Invoke(exception);
    }

    public static void Clear()
    {
        lock (gate)
            entries.Clear();
    }

    private static void Write(LogLevel level, string text)
    {
        lock (gate)
        {
            if (entries.Count == MaxEntries)
                entries.RemoveRange(0, MaxEntries / 2);
            entries.Add((level, text));
        }
        Written?.Invoke(level, text);
    }
}
