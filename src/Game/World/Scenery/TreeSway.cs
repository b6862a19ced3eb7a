using System.Numerics;

namespace Game;

/// <summary>Makes a tree sway in the wind.</summary>
public class TreeSway : Component
{
    public float swayDuration = 2.25f;

    /// <summary>How far the tree leans to one side, in degrees.</summary>
    public float swayAngle = 7;
    public float swayRandomness = 1;
    public float swayDelay = 0.4f;

    protected override void FirstFrame() => Transform
        .TweenLocalRotation(
            new Vector3(0, 0, swayAngle + Rng.Between(-swayRandomness, swayRandomness)), swayDuration + Rng.Between(-0.5f, 0.75f), TurnMode.Added)
        .Ease(Ease.InOutSine).Delay(swayDelay).Loops(-1, LoopMode.BackAndForth);
}
