using System.Collections;

namespace Game;

/// <summary>Makes a character blink from time to time. Can also play a sitting animation.</summary>
public class CharFacialBehaviourAnimator : Component
{
    /// <summary>Blend shape indexes of the face.</summary>
    private const int Blink = 0, HalfBlink = 1, Calm = 2, Surprise = 3;

    private const float SurpriseChance = 0.2f;

    /// <summary>The renderer of the face. Defaults to the body of <see cref="charDresser"/>.</summary>
    public SkinnedRenderer? blendShapeRenderer;

    public ZavikAnimator? animator;
    public CharDresser? charDresser;
    public bool shouldStandUp;

    protected override void Activated()
    {
        Run(EyeBlinkLoop());
        if (shouldStandUp)
            animator?.PlayAnim("Sitting Idle", isSpammable: true, isUnInterruptable: true, isForced: true);
    }

    protected override void Deactivated() => StopAllRoutines();

    public IEnumerator EyeBlinkLoop()
    {
        while (!blendShapeRenderer.Alive())
        {
            blendShapeRenderer = charDresser.OrNull()?.GetBodyRenderer();
            if (!blendShapeRenderer.Alive())
                yield return null;
        }
        yield return Wait.Seconds(0.1);
        if (Rng.Value > 1 - SurpriseChance)
            Animate(Surprise, from: Calm, seconds: 2);
        Animate(Blink, from: HalfBlink, seconds: 0.125);
        yield return Wait.Seconds(Rng.Between(0.3f, 4));
        Run(EyeBlinkLoop());
    }

    /// <summary>Moves a blend shape to its maximum and back.</summary>
    private void Animate(int shape, int from, double seconds)
    {
        var face = blendShapeRenderer!;
        if (face.Alive())
            Tweens.To(face, () => face.GetShape(shape), weight => face.SetShape(shape, weight), 100, seconds).From(face.GetShape(from))
                .Loops(2, LoopMode.BackAndForth);
    }
}
