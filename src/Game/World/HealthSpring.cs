using System.Numerics;

namespace Game;

/// <summary>A globe of health lies here, and grows back some time after somebody has taken it.</summary>
public sealed class HealthSpring : Component
{
    public float seconds = 60;
    private SceneObject? globe;
    private float waited;

    protected override void Started() => Grow();

    protected override void Frame()
    {
        if (globe.Alive() || (waited += Time.Step) < seconds)
            return;
        waited = 0;
        Grow();
    }

    private void Grow() => globe = ST.ContentManager.InstantiatePrefabNonAsync("HealthGlobe", Transform.Position, Quaternion.Identity, Transform);
}
