namespace Game;

/// <summary>The parts of the ship that can replace the dragon of Dragon Blast. <see cref="DualPistolTalents"/> moves them.</summary>
public sealed class CrashLandingController : Component
{
    public ParticleSystem cannons = null!;
    public Transform wave = null!;
    public Transform ship = null!;
    public ParticleSystem trail = null!;
    public TouchTriggerer touchTriggerer = null!;
}
