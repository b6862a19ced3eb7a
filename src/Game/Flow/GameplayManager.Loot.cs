using System.Numerics;

namespace Game;

public partial class GameplayManager
{
    private const double HealthGlobeLife = 20;

    /// <summary>Health for whoever picks it up.</summary>
    public void SpawnHealthGlobe(Vector3 position) =>
        RootManager.gameContent.InstantiatePrefabNonAsync("HealthGlobe", position + Vector3.UnitY)?.Destroy(HealthGlobeLife);
}
