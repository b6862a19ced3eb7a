using System.Numerics;

namespace Game;

public partial class QVActor
{
    /// <summary>Moves the actor to a place, in another world if asked.</summary>
    /// <param name="worldIndex">None: the present world.</param>
    [NotBuilt]
    public void Teleport(
        Vector3 portalDestinationPosition, bool isWithLoading = true, bool isWithHeroicLanding = false, int? worldIndex = null, float justTeleportDelay = 3,
        float teleportOnCooldownDuration = 1.25f) => NotBuilt.Report();
}
