using System.Collections;

namespace Game;

/// <summary>Its object is there only for those who have passed the ninth level of the tower.</summary>
public sealed class ZarivorWorldCondition : Component
{
    /// <summary>From 0.</summary>
    private const int NeededLevel = 9;

    protected override void Started() => Run(Begin());

    private IEnumerator Begin()
    {
        while (!ST.GameplayManager.Alive())
            yield return null;
        if (ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel < NeededLevel)
            Object.Destroy();
    }
}
