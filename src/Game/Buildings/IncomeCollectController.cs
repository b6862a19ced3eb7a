namespace Game;

/// <summary>The chest that holds a building's income until the hero collects it.</summary>
public class IncomeCollectController : Component
{
    public WorldBuildingInteract? worldBuildingInteract => GetInParents<WorldBuildingInteract>();

    public void PickedUp() => worldBuildingInteract?.PickedUp();
}
