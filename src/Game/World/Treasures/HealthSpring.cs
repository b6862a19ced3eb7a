using System.Numerics;

namespace Game;

/// <summary>Spawns a health globe, and another one some time after the last one has been taken.</summary>
public sealed class HealthSpring : Component
{
    /// <summary>Distance from the hero beyond which no globe appears.</summary>
    private const float MaxDistance = 50;

    /// <summary>Seconds until a new globe appears after one has been taken.</summary>
    public float seconds = 60;

    /// <summary>Radius within which globes appear at a random walkable place, or 0 if they always appear at the position of this object.</summary>
    public float around;

    /// <summary>Whether globes only appear while the hero is out of combat and has lost health.</summary>
    public bool onlyInPeace;

    private SceneObject? globe;
    private float sinceTaken = float.MaxValue;

    protected override void Frame()
    {
        if (globe.Alive())
        {
            sinceTaken = 0;
            return;
        }
        sinceTaken += Time.Step;
        if (sinceTaken < seconds || ST.Hero is not { } hero || onlyInPeace && (hero.inCombat || hero.CurrentHealthPercent >= 100)
            || Vector3.DistanceSquared(hero.Transform.Position, Transform.Position) >= MaxDistance * MaxDistance)
            return;
        var position = around > 0 ? ST.GetRandomWalkablePosInRing(Transform.Position, around / 2, around) + Vector3.UnitY : Transform.Position;
        globe = ST.ContentManager.InstantiatePrefabNonAsync("HealthGlobe", position, Quaternion.Identity, Transform);
    }
}
