namespace Game;

/// <summary>Decides which errors are reported. Ignores errors that don't point to a bug, such as failed logins.</summary>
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

    /// <summary>Returns null if the error shouldn't be reported.</summary>
    private static CrashReport? Filter(CrashReport report) =>
        report.Exception is null or ServiceException || ignoredPhrases.Any(phrase => report.Exception.Message.Contains(phrase, StringComparison.Ordinal))
            ? null
            : report;
}
