using System.Numerics;

namespace Game;

/// <summary>Explains the window of the Eternal Rift when the player opens it for the first time.</summary>
public class EternalRiftTutorialController : Component
{
    private const string Key = "EternalRiftInterfaceTutorial";

    /// <param name="target3">Not used.</param>
    /// <param name="target4">Not used.</param>
    /// <param name="beforeEntering">
    /// Called before the step about the enter button. Must select the suggested level again, because the player has just scrolled to any other one.
    /// </param>
    public void StartInterfaceTutorial(
        Transform target1, Transform target2, Transform target3, Transform target4, Transform target5, Transform target6,
        ScrollView dragToContinue, Action? beforeEntering = null)
    {
        if (ST.TutorialManager.IsTutorialCompleted(Key))
            return;
        Action<Vector2> proceed = static _ => ST.TutorialManager.OnExternalActionTriggered();
        ST.TutorialManager.QueueTutorial(
        [
            Step(target1, 1, default, default, StepEnd.Tap),
            Step(
                target2, 2, default, new(0, 10), StepEnd.Action, delayBeforeNextStep: 3, fingerAlpha: 1,
                onStart: () => this.CallAfter(() => dragToContinue.Changed.Add(proceed), 1), onComplete: () => dragToContinue.Changed.Remove(proceed)),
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
