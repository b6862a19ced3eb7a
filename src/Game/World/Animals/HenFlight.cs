using System.Numerics;

namespace Game;

/// <summary>Makes a hen flee from a destroyed straw dummy in three hops. Then it calmly pecks at the ground.</summary>
public sealed class HenFlight : Component
{
    private static readonly (float Length, float Height, double Seconds)[] hops = [(2.2f, 1.8f, 0.6), (1.3f, 0.8f, 0.4), (0.8f, 0.4f, 0.3)];

    protected override void FirstFrame()
    {
        var direction = Vector3.Transform(Vector3.UnitZ, Rotations.Yaw(-45));
        Transform.Rotation = Rotations.Look(direction);
        var flight = Tweens.Sequence(this);
        var position = Transform.Position;
        foreach (var (length, height, seconds) in hops)
        {
            position += direction * length;
            flight.Append(Transform.TweenJump(position.WithY(Terrain.HeightAt(position)), height, seconds));
        }
        flight.Call(() => Transform.TweenLocalRotation(new Vector3(38, 0, 0), 0.25, TurnMode.Added).Delay(0.7).Loops(-1, LoopMode.BackAndForth));
    }
}
