namespace Game;

/// <summary>The server's clock, which all calendar rules read.</summary>
[NotBuilt]
public partial class ZavikTimeManager : Component
{
    public static DateTime ServerTime { get; set; } = DateTime.Now;
}
