namespace Game.Tests;

/// <summary>Fails with all that is wrong, each in full: Assert.Empty cuts a text after 50 letters.</summary>
internal static class Check
{
    public static void None(IEnumerable<string> faults)
    {
        string all = string.Join("\n", faults.Distinct());
        if (all.Length > 0)
            Assert.Fail(all);
    }

    /// <param name="about">Stands before each line: what was looked at.</param>
    public static void NoErrors(string about = "") =>
        None(Log.Entries.Where(static entry => entry.Level == LogLevel.Error).Select(entry => about + entry.Text));
}
