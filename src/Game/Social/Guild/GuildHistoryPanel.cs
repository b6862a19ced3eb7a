namespace Game;

/// <summary>Lists past events of the guild.</summary>
public class GuildHistoryPanel : Component
{
    public Label logPrefab = null!;
    public RectTransform logContainer = null!;

    public void SetData(GuildHistoryData data)
    {
        logContainer.DestroyAllChildren();
        foreach (var log in data.Logs)
            logPrefab.Instantiate(logContainer).Text =
                RichText.Literal(log.Text) + WithoutLineBreaks(FormatSeconds((int)(ZavikTimeManager.ServerTime - log.Date).TotalSeconds));
    }

    /// <summary>Prevents line breaks within the parentheses around the time.</summary>
    private static string WithoutLineBreaks(string time)
    {
        int bracket = time.IndexOf('(');
        return time[..bracket] + time[bracket..].Replace(' ', '\u00A0');
    }

    public static string FormatSeconds(int seconds)
    {
        var (count, unit) = seconds switch
        {
            < 60 => (seconds, "second"),
            < 3600 => (seconds / 60, "minute"),
            < 86400 => (seconds / 3600, "hour"),
            _ => (seconds / 86400, "day"),
        };
        return $"<color=#95A1C6>  ( {count} {unit}{(count == 1 ? "" : "s")} ago )</color>";
    }
}
