namespace Game;

/// <summary>Weapon masteries, their levels and talent points.</summary>
public partial class MasteryManager : Component
{
    /// <summary>Experience gained, all multipliers included.</summary>
    public event Action<float>? OnMasteryGainXp;

    protected override void Created() => RootManager.masteryManager = this;
}
