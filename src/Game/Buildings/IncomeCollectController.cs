namespace Game;

/// <summary>The chest in which a building gathers its income.</summary>
public partial class IncomeCollectController : Component
{
    /// <summary>Found above it.</summary>
    public WorldBuildingInteract? worldBuildingInteract => GetInParents<WorldBuildingInteract>();

    public void PickedUp() => worldBuildingInteract?.PickedUp();
}
