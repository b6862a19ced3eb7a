namespace Game;

/// <summary>The ship that crashes through the enemies in the dragon's place; the talent moves its parts.</summary>
public sealed class CrashLandingController : Component
{
    public ParticleSystem cannons = null!;
    public Transform wave = null!;
    public Transform ship = null!;
    public ParticleSystem trail = null!;
    public TouchTriggerer touchTriggerer = null!;
}
