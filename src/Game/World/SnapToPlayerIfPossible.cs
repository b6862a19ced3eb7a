using System.Numerics;

namespace Game;

/// <summary>Follows the hero, but stays within a radius around its original position.</summary>
public class SnapToPlayerIfPossible : Component
{
    public float withinRadius = 100;
    public float updateInterval = 0.2f;
    private Vector3 initialPosition;
    private float timer;
    private bool ready;

    protected override void FirstFrame()
    {
        initialPosition = Transform.Position;
        this.WhenHeroIsHere(HeroSpawnOrder.World, () => ready = true);
    }

    protected override void Frame()
    {
        if (!ready || (timer += Time.Step) < updateInterval)
            return;
        timer = 0;
        var hero = ST.GameplayManager.player.Transform.Position;
        if (Vector3.DistanceSquared(Transform.Position, hero) > 1.5f * withinRadius * withinRadius)
            return;
        var offset = hero - initialPosition;
        Transform.Position = initialPosition + (offset.Length() > withinRadius ? offset.Unit() * withinRadius : offset);
    }
}
