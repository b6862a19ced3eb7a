using System.Text;

namespace Game;

public sealed record CrashReport(Exception? Exception, string Text);

public sealed class CrashReportOptions
{
    /// <summary>Sees every report before it goes out, and may drop it.</summary>
    public Func<CrashReport, CrashReport?>? BeforeSend { get; set; }
}

/// <summary>The crash service: it sends nothing away, but keeps the last reports in a file that a player can pass on.</summary>
public static class CrashReports
{
    private const string FileName = "crashes.txt";
    private const int LongestText = 100_000;

    private static readonly Lock gate = new();
    private static readonly HashSet<string> seen = [];
    private static CrashReportOptions options = new();

    public static void Start(CrashReportBuildConfiguration configuration)
    {
        options = new();
        configuration.Configure(options);
        Log.ExceptionWritten += Report;
        AppDomain.CurrentDomain.UnhandledException += (_, failure) => Report(failure.ExceptionObject as Exception);
    }

    private static void Report(Exception? exception)
    {
        var report = new CrashReport(exception, $"{DateTime.UtcNow:u} {Device.GameVersion} {Device.System}\n{exception}\n");
        if (options.BeforeSend is { } filter && filter(report) is null)
            return;
        lock (gate)
        {
            // A failure in every frame is one failure.
            if (!seen.Add($"{exception}"))
                return;
            string text = Encoding.UTF8.GetString(DataFiles.Read(FileName) ?? []) + report.Text;
            DataFiles.Write(FileName, Encoding.UTF8.GetBytes(text[^Math.Min(text.Length, LongestText)..]));
        }
    }
}
