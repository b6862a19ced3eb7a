using System.Text;

namespace Game;

public sealed record CrashReport(Exception? Exception, string Text);

public sealed class CrashReportOptions
{
    /// <summary>Called for each report. If it returns null, the error isn't reported.</summary>
    public Func<CrashReport, CrashReport?>? BeforeSend { get; set; }
}

/// <summary>Collects reports of errors in a file on the device, which the player can send to the developers. Nothing is sent automatically.</summary>
public static class CrashReports
{
    private const string FileName = "crashes.txt";
    private const int MaxLength = 100_000;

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
            // An error that occurs every frame is reported only once.
            if (!seen.Add($"{exception}"))
                return;
            string text = Encoding.UTF8.GetString(DataFiles.Read(FileName) ?? []) + report.Text;
            DataFiles.Write(FileName, Encoding.UTF8.GetBytes(text[^Math.Min(text.Length, MaxLength)..]));
        }
    }
}
