using System.Numerics;

namespace Game;

/// <summary>Stairs that drop into place step by step, and then float there.</summary>
public class EternalRiftStairsController : Component
{
    private const double Seconds = 0.75, StepDelay = 0.05;
    private const float Height = 10;

    public Transform[] stairs = [];
    public ParticleSystem? rays;

    protected override void Activated()
    {
        for (int i = 0; i < stairs.Length; i++)
        {
            var step = stairs[i];
            var size = step.LocalScale;
            float position = step.LocalPosition.Y;
            Tweens.Stop(step);
            step.LocalScale = Vector3.Zero;
            step.TweenScale(size, Seconds).Delay(StepDelay * i).Ease(Ease.OutBack);
            step.TweenLocalY(position, Seconds).From(position + Height).Delay(StepDelay * i).Ease(Ease.OutBack)
                .OnEnd(() => step.TweenLocalY(position + 0.25f, Rng.Between(1.25f, 3)).Ease(Ease.InOutSine).Loops(-1, LoopMode.BackAndForth));
        }
        float ground = Transform.LocalPosition.Y;
        Transform.TweenLocalY(ground, Seconds + StepDelay * stairs.Length).From(ground + Height).Ease(Ease.OutSine);
        rays?.Play();
    }

    protected override void Deactivated() => rays.OrNull()?.StopEmitting();
}
