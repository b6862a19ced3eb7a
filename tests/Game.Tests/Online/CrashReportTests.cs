namespace Game.Tests;

public class CrashReportTests
{
    [Theory]
    [InlineData("Index was outside the bounds of the array.", true)]
    [InlineData("login failed", true)]
    [InlineData("[Boot] Login failed: timeout", false)]
    [InlineData("Player 7: user is not active", false)]
    [InlineData(null, false)]
    public void Expected_errors_are_not_reported(string? message, bool isSent)
    {
        var options = new CrashReportOptions();
        new CrashReportBuildConfiguration().Configure(options);
        var report = new CrashReport(message is null ? null : new InvalidOperationException(message), "");

        Assert.Same(isSent ? report : null, options.BeforeSend!(report));
    }
}
