using Settings = Game.GameProgressConfig.PlayerLevelingSettings;

namespace Game;

/// <summary>The way to a mastery's next level, as all screens show it.</summary>
internal static class MasteryProgress
{
    /// <param name="words">Makes a text of experience, need and percent.</param>
    public static void Show(WeaponMasteryType type, Slider bar, Label label, Func<float, float, float, string> words, string atLastLevel)
    {
        float xp = ST.MasteryManager.GetMasteryCurrentXp(type), next = ST.MasteryManager.GetMasteryNextLevelXp(type);
        bool isLast = ST.MasteryManager.GetMasteryLevel(type) >= Settings.maxMasteryLevelCap;
        bar.Max = next;
        bar.Value = isLast ? next : xp;
        label.Text = isLast ? atLastLevel : words(xp, next, xp / next * 100);
    }

    public static string InFull(float xp, float next, float percent) =>
        $"{ST.FormatNumber(MathF.Floor(xp))} / {ST.FormatNumber(MathF.Ceiling(next))}   {percent:F1}%";
}
