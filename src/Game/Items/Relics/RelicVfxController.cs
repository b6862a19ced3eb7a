namespace Game;

/// <summary>What is seen around the owner of a relic: one layer more with each level.</summary>
public sealed class RelicVfxController : Component
{
    /// <summary>Effects for level 1, 2 and so on.</summary>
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
