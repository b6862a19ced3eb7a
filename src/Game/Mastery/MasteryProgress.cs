using Settings = Game.GameProgressConfig.PlayerLevelingSettings;

namespace Game;

/// <summary>Shows a mastery's progress to the next level. Used by all windows.</summary>
internal static class MasteryProgress
{
    /// <param name="format">Creates the text from the current experience, the experience required for the next level, and the percentage.</param>
    public static void Show(WeaponMasteryType type, Slider bar, Label label, Func<float, float, float, string> format, string atLastLevel)
    {
        float xp = ST.MasteryManager.GetMasteryCurrentXp(type), next = ST.MasteryManager.GetMasteryNextLevelXp(type);
        bool isLast = ST.MasteryManager.GetMasteryLevel(type) >= Settings.maxMasteryLevelCap;
        bar.Max = next;
        bar.Value = isLast ? next : xp;
        label.Text = isLast ? atLastLevel : format(xp, next, xp / next * 100);
    }

    public static string InFull(float xp, float next, float percent) =>
        $"{ST.FormatNumber(MathF.Floor(xp))} / {ST.FormatNumber(MathF.Ceiling(next))}   {percent:F1}%";
}
