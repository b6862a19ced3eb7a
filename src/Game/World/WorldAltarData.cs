namespace Game;

/// <summary>The ashes that an altar has received, as stored in the save.</summary>
public class WorldAltarData
{
    public float contributedAshes;

    public float GetFillPercent() => Math.Clamp(contributedAshes / WorldAltarSettings.requiredAshesToActivate, 0, 1);

    public bool IsFull() => contributedAshes >= WorldAltarSettings.requiredAshesToActivate;

    public void ContributeAshes(float amount) => contributedAshes = Math.Min(contributedAshes + amount, WorldAltarSettings.requiredAshesToActivate);

    public void Reset() => contributedAshes = 0;
}
