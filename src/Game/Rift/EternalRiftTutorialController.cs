using System.Numerics;

namespace Game;

/// <summary>Shows the screen of levels to who sees it for the first time.</summary>
public partial class EternalRiftTutorialController : Component
{
    private const string Key = "EternalRiftInterfaceTutorial";

    /// <param name="target3">Not used, as the next.</param>
    /// <param name="beforeEntering">Whoever has drawn the strip too far could not go in.</param>
    public void StartInterfaceTutorial(
        Transform target1, Transform target2, Transform target3, Transform target4, Transform target5, Transform target6,
        ScrollView dragToContinue, Action? beforeEntering = null)
    {
        if (ST.TutorialManager.IsTutorialCompleted(Key))
            return;
        Action<Vector2> goOn = static _ => ST.TutorialManager.OnExternalActionTriggered();
        ST.TutorialManager.QueueTutorial(
        [
            Step(target1, 1, default, default, StepEnd.Tap),
            Step(
                target2, 2, default, new(0, 10), StepEnd.Deed, delayBeforeNextStep: 3, fingerAlpha: 1,
                onStart: () => this.CallAfter(() => dragToContinue.Changed.Add(goOn), 1), onComplete: () => dragToContinue.Changed.Remove(goOn)),
            Step(target5, 3, new(185, 30), default, StepEnd.Tap, TextPlacement.Above, fingerAlpha: 1),
            Step(target6, 4, new(-20, -20), new(0, -10), StepEnd.Tap, fingerAlpha: 1, onStart: beforeEntering),
        ], Key);
    }

    private static TutorialData Step(
        Transform target, int number, Vector2 size, Vector2 offset, StepEnd end,
        TextPlacement placement = TextPlacement.Below, float delayBeforeNextStep = 0, float fingerAlpha = 0, Action? onStart = null,
        Action? onComplete = null) =>
        new(
            target, TutorialTargetType.RectTransformSSOverlay,
            ST.GetLocalizedString(LocalizationTable.Tutorial, $"tutorial_eternal_rift_{number}"), size, offset,
            end, placement, onStart: onStart, onComplete: onComplete, delayBeforeNextStep: delayBeforeNextStep, fingerAlpha: fingerAlpha);
}
