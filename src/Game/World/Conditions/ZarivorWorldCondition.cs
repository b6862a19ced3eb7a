using System.Collections;

namespace Game;

/// <summary>Removes its object at the start unless the hero has completed a certain level of the tower.</summary>
public sealed class ZarivorWorldCondition : Component
{
    /// <summary>Level of the tower, counted from 0.</summary>
    private const int NeededLevel = 9;

    protected override void FirstFrame() => Run(Begin());

    private IEnumerator Begin()
    {
        while (!ST.GameplayManager.Alive())
            yield return null;
        if (ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel < NeededLevel)
            Object.Destroy();
    }
}
