namespace Game;

/// <summary>Which failures are worth a report: real exceptions, but none that only tell of a lost connection or account.</summary>
public class CrashReportBuildConfiguration
{
    private static readonly string[] ignoredPhrases =
    [
        "WatchdogTermination",
        "Game server",
        "Login failed",
        "There is no template",
        "Failed to load player data",
        "user is not active",
    ];

    public void Configure(CrashReportOptions options) => options.BeforeSend = Filter;

    /// <summary>Null drops the report.</summary>
    private static CrashReport? Filter(CrashReport report) =>
        report.Exception is null or ServiceException || ignoredPhrases.Any(phrase => report.Exception.Message.Contains(phrase, StringComparison.Ordinal))
            ? null
            : report;
}
