using System.Numerics;

namespace Game;

public partial class GameplayManager
{
    [NotBuilt]
    public bool IsInBossFight()
    {
        NotBuilt.Report();
        return activeBossFight.Alive() && !activeBossFight.IsDead;
    }

    /// <summary>The actors on the enemies' layer around a place.</summary>
    [NotBuilt]
    public List<QVActor> GetEnemiesInArea(Vector3 center, float radius, QVActor? except = null)
    {
        NotBuilt.Report();
        return [];
    }
}
