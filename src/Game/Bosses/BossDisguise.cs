using System.Numerics;

namespace Game;

/// <summary>
/// Disguises a sleeping boss of the open world as part of the landscape. When the fight starts, the parts of the disguise fly off one by one.
/// </summary>
public class BossDisguise : Component
{
    private const double PartInterval = 0.09;
    private const double FlightSeconds = 1.1;
    private const double ShrinkSeconds = 0.35;
    private const float FlightDistance = 5.5f;
    private const float FlightHeight = 2.6f;
    private const double BreathSeconds = 2.3;

    /// <summary>Template of the disguise. Its children are the parts that fly off.</summary>
    public SceneObject look = null!;

    /// <summary>Shown when the boss wakes up.</summary>
    public SceneObject? wakeVfx;

    private SceneObject? disguise;

    public void PutOn()
    {
        if (disguise.Alive())
            return;
        disguise = look.Instantiate(Transform.Position, Transform.Rotation, Transform);
        disguise.Transform.TweenScaleY(1.04f, BreathSeconds).Ease(Ease.InOutSine).Loops(-1, LoopMode.BackAndForth);
    }

    public void ThrowOff()
    {
        if (!disguise.Alive())
            return;
        if (wakeVfx is not null)
            ST.GameplayManager.SpawnVfx(wakeVfx, Transform.Position, Transform.Rotation, 3);
        Tweens.Stop(disguise.Transform);
        disguise.Transform.SetParent(ST.WorldManager.OrNull()?.world);
        var parts = disguise.Transform.Children;
        // Don't throw parts toward the hero, where they would block his view.
        var toHero = (ST.GameplayManager.player.Transform.Position - Transform.Position).Flat().Unit();
        for (int i = 0; i < parts.Count; i++)
        {
            var part = parts[i];
            var away = (part.Position - Transform.Position).Flat().Unit();
            if (Vector3.Dot(away, toHero) > 0.6f || away == Vector3.Zero)
                away = toHero.RotateVector(i % 2 == 0 ? 100 : -100);
            part.TweenJump(part.Position + away * FlightDistance, FlightHeight, FlightSeconds).Delay(i * PartInterval);
            part.TweenRotation(
                part.Rotation * Rotations.FromEuler(Rng.Looks.Next(-120, 120), Rng.Looks.Next(-180, 180), Rng.Looks.Next(-120, 120)),
                FlightSeconds).Delay(i * PartInterval);
            part.TweenScale(0, ShrinkSeconds).Delay(i * PartInterval + FlightSeconds - ShrinkSeconds);
        }
        disguise.Destroy(parts.Count * PartInterval + FlightSeconds);
        disguise = null;
    }
}
