namespace Game;

/// <summary>Weapon masteries, their levels and talent points.</summary>
public partial class MasteryManager : Component
{
    protected override void Created() => RootManager.masteryManager = this;
}
