using System.Numerics;

namespace Game;

/// <summary>Numbers and words that rise over the fight.</summary>
public partial class FloatingTextManager : Component
{
    protected override void Created() => RootManager.floatingTextManager = this;

    /// <param name="fontSize">In tenths of a unit.</param>
    /// <param name="timeScaleIndependent">Fades and pops go on while the game stands still.</param>
    /// <param name="snapTo">What a notification follows; the hero when none.</param>
    /// <param name="ignorePlayerNotification">A notification stays out of the feed.</param>
    [NotBuilt]
    public void ShowFloatingText(
        Vector3 pos, string text, float duration = 1.5f, float fontSize = 5, bool isCritical = false, bool isRandomOffset = false, Color? color = null,
        bool timeScaleIndependent = true, FloatingTextType type = FloatingTextType.Normal, Transform? snapTo = null, bool ignorePlayerNotification = false) =>
        NotBuilt.Report();
}
