using System.Collections;
using System.Numerics;

namespace Game;

public partial class PlayerController
{
    /// <summary>Drops the hero out of the sky; run it on him.</summary>
    [NotBuilt]
    public IEnumerator HeroicLanding()
    {
        NotBuilt.Report();
        yield break;
    }

    /// <summary>Lets the hero swing to a place; run it on him.</summary>
    [NotBuilt]
    public IEnumerator LandOnPosition(Vector3 position)
    {
        NotBuilt.Report();
        yield break;
    }
}
