namespace Game;

/// <summary>The visual effects around the owner of a relic. Each relic level adds one.</summary>
public sealed class RelicVfxController : Component
{
    /// <summary>One effect for each relic level, starting with level 1.</summary>
    public List<ParticleSystem> particleSystems = [];

    private int lastLevel = -1;

    public void SetForLevel(int level)
    {
        if (level == lastLevel)
            return;
        lastLevel = level;
        for (int i = 0; i < particleSystems.Count; i++)
        {
            particleSystems[i].Object.Active = i < level;
            if (i < level)
                particleSystems[i].Play();
        }
    }

    public void DisableAllEffects()
    {
        foreach (var layer in particleSystems)
        {
            layer.StopAndClear();
            layer.Object.Active = false;
        }
        lastLevel = -1;
    }
}
