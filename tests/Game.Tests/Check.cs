namespace Game.Tests;

/// <summary>Asserts that there are no problems. Unlike Assert.Empty, which cuts texts after 50 characters, it reports each one in full.</summary>
internal static class Check
{
    public static void None(IEnumerable<string> problems)
    {
        string all = string.Join("\n", problems.Distinct());
        if (all.Length > 0)
            Assert.Fail(all);
    }

    /// <summary>Asserts that no errors have been logged since the log was last cleared.</summary>
    /// <param name="prefix">Text before each error, such as the name of the tested window.</param>
    public static void NoErrors(string prefix = "") =>
        None(Log.Entries.Where(static entry => entry.Level == LogLevel.Error).Select(entry => prefix + entry.Text));
}
