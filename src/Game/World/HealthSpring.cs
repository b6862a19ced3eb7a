using System.Numerics;

namespace Game;

/// <summary>A globe of health lies here, and grows back some time after somebody has taken it.</summary>
public sealed class HealthSpring : Component
{
    /// <summary>Out of sight nobody needs it.</summary>
    private const float Sight = 50;

    public float seconds = 60;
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
        if (sinceTaken >= seconds && ST.Hero is { } hero
            && Vector3.DistanceSquared(hero.Transform.Position, Transform.Position) < Sight * Sight)
            globe = ST.ContentManager.InstantiatePrefabNonAsync("HealthGlobe", Transform.Position, Quaternion.Identity, Transform);
    }
}
