using System.Numerics;

namespace Game;

public partial class Enemy
{
    /// <summary>Joins the fight against somebody. Who already fights keeps his target.</summary>
    /// <param name="alsopullCloseEnemies">Neighbours within 4 units come along.</param>
    [NotBuilt]
    public virtual void InCombat(QVActor? damager, bool alsopullCloseEnemies) => NotBuilt.Report();

    [NotBuilt]
    public void SetState(EnemyState newState) => NotBuilt.Report();

    [NotBuilt]
    public void StartMoving(EnemyMovement movementType, Vector3 destination) => NotBuilt.Report();

    [NotBuilt]
    public void StopMoving() => NotBuilt.Report();

    /// <summary>Stands on the ground, falls on.</summary>
    [NotBuilt]
    public void ResetVelocity() => NotBuilt.Report();

    [NotBuilt]
    public void TurnTo(Transform target) => NotBuilt.Report();

    /// <summary>Appears near its spawner at once.</summary>
    [NotBuilt]
    public void TeleportToHome() => NotBuilt.Report();
}
