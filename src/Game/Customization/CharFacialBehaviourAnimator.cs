using System.Collections;

namespace Game;

/// <summary>Lets a face blink now and then, and seats those who sit.</summary>
public partial class CharFacialBehaviourAnimator : Component
{
    /// <summary>The face's shapes by their places.</summary>
    private const int Blink = 0, HalfBlink = 1, Calm = 2, Surprise = 3;

    private const float SurpriseChance = 0.2f;

    /// <summary>The dresser's body without one.</summary>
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
            Move(Surprise, from: Calm, seconds: 2);
        Move(Blink, from: HalfBlink, seconds: 0.125);
        yield return Wait.Seconds(Rng.Between(0.3f, 4));
        Run(EyeBlinkLoop());
    }

    /// <summary>There and back.</summary>
    private void Move(int shape, int from, double seconds)
    {
        var face = blendShapeRenderer!;
        if (face.Alive())
            Tweens.To(face, () => face.GetShape(shape), weight => face.SetShape(shape, weight), 100, seconds).From(face.GetShape(from))
                .Loops(2, LoopMode.BackAndForth);
    }
}
