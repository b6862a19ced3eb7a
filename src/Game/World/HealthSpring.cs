using System.Numerics;

namespace Game;

/// <summary>A globe of health lies here, and grows back some time after somebody has taken it.</summary>
public sealed class HealthSpring : Component
{
    /// <summary>Out of sight nobody needs it.</summary>
    private const float Sight = 50;

    public float seconds = 60;

    /// <summary>Not here but within so many units, where one can walk.</summary>
    public float around;

    /// <summary>For who rests after a great fight; in it there is nothing to find here.</summary>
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
            || Vector3.DistanceSquared(hero.Transform.Position, Transform.Position) >= Sight * Sight)
            return;
        var place = around > 0 ? ST.GetRandomWalkablePosInRing(Transform.Position, around / 2, around) + Vector3.UnitY : Transform.Position;
        globe = ST.ContentManager.InstantiatePrefabNonAsync("HealthGlobe", place, Quaternion.Identity, Transform);
    }
}
