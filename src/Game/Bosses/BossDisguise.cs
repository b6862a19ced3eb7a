using System.Numerics;

namespace Game;

/// <summary>What a boss of the world seems to be until somebody wakes it: a piece of the land. When the fight begins, its parts fly off one by one.</summary>
public partial class BossDisguise : Component
{
    private const double Between = 0.09;
    private const double FlightSeconds = 1.1;
    private const double ShrinkSeconds = 0.35;
    private const float Distance = 5.5f;
    private const float Height = 2.6f;
    private const double BreathSeconds = 2.3;

    /// <summary>The parts are its children. It lies over the sleeping boss.</summary>
    public SceneObject look = null!;

    /// <summary>The moment of waking.</summary>
    public SceneObject? wakeVfx;

    private SceneObject? worn;

    public void PutOn()
    {
        if (worn.Alive())
            return;
        worn = look.Instantiate(Transform.Position, Transform.Rotation, Transform);
        worn.Transform.TweenScaleY(1.04f, BreathSeconds).Ease(Ease.InOutSine).Loops(-1, LoopMode.BackAndForth);
    }

    public void ThrowOff()
    {
        if (!worn.Alive())
            return;
        if (wakeVfx is not null)
            ST.GameplayManager.SpawnVfx(wakeVfx, Transform.Position, Transform.Rotation, 3);
        Tweens.Stop(worn.Transform);
        worn.Transform.SetParent(ST.WorldManager.OrNull()?.world);
        var parts = worn.Transform.Children;
        // Never between the hero and what he has to see.
        var toHero = (ST.GameplayManager.player.Transform.Position - Transform.Position).Flat().Unit();
        for (int i = 0; i < parts.Count; i++)
        {
            var part = parts[i];
            var away = (part.Position - Transform.Position).Flat().Unit();
            if (Vector3.Dot(away, toHero) > 0.6f || away == Vector3.Zero)
                away = toHero.RotateVector(i % 2 == 0 ? 100 : -100);
            part.TweenJump(part.Position + away * Distance, Height, FlightSeconds).Delay(i * Between);
            part.TweenRotation(
                part.Rotation * Rotations.FromEuler(Rng.Looks.Next(-120, 120), Rng.Looks.Next(-180, 180), Rng.Looks.Next(-120, 120)),
                FlightSeconds).Delay(i * Between);
            part.TweenScale(0, ShrinkSeconds).Delay(i * Between + FlightSeconds - ShrinkSeconds);
        }
        worn.Destroy(parts.Count * Between + FlightSeconds);
        worn = null;
    }
}
