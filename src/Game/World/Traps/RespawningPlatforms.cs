using System.Numerics;

namespace Game;

/// <summary>Restores the falling platforms among its descendants once the hero is far away, so that he can try again.</summary>
public sealed class RespawningPlatforms : Component
{
    /// <summary>Distance from the hero beyond which a platform is restored. Must be greater than the length of the longest row of platforms.</summary>
    private const float RestoreDistance = 50;

    /// <summary>The platforms, each with an unused copy.</summary>
    private readonly List<(SceneObject Current, SceneObject Copy)> platforms = [];

    protected override void FirstFrame()
    {
        foreach (var platform in Object.GetAllInChildren<FallingPlatform>())
        {
            var copy = platform.Object.Instantiate(Transform);
            copy.Active = false;
            platforms.Add((platform.Object, copy));
        }
    }

    protected override void Frame()
    {
        if (ST.Hero is not { } hero)
            return;
        for (int i = 0; i < platforms.Count; i++)
            if (platforms[i] is var (current, copy) && !current.Alive() && Vector3.Distance(hero.Transform.Position, copy.Transform.Position) > RestoreDistance)
            {
                platforms[i] = (copy.Instantiate(Transform), copy);
                platforms[i].Current.Active = true;
            }
    }
}
