using System.Numerics;

namespace Game;

// Keeps tutorials from blocking the player: they wait until their target is visible, pause while the game is stopped, and skip steps that can't be completed.
public partial class TutorialManager
{
    /// <summary>Seconds of real time until the game skips a step whose target can't be clicked, or stops blocking all clicks.</summary>
    private const float Timeout = 2;

    /// <summary>How long the player can read a step before moving the hero can end it, in seconds.</summary>
    private const float ReadingSeconds = 1.5f;

    /// <summary>Like <see cref="ReadingSeconds"/>, for players who were already moving the hero when the step began.</summary>
    private const float ReadingSecondsWhileMoving = 2.5f;

    /// <summary>Minimum length of a drag that counts as moving the hero, as a fraction (0 to 1) of the screen's height.</summary>
    private const float MinDrag = 0.02f;

    private const float MinStick = 0.3f;

    /// <summary>Seconds of real time since the target went out of reach, and since all clicks have been blocked.</summary>
    private float outOfReach, blocked;
    private double stepBegan;

    /// <summary>Whether the player has been moving the hero without a pause since before the step began.</summary>
    private bool hasMovedSinceBefore;

    /// <summary>The button inside the cut-out that the player is pressing, although the step blocks clicks on it.</summary>
    private Button? pressedButton;

    /// <summary>Whether the player is moving the hero, with the stick or by dragging.</summary>
    private static bool IsMovingHero =>
        Keys.Stick.Length() > MinStick || Pointer.IsHeld && Vector2.Distance(Pointer.Position, Pointer.PressPosition) > MinDrag * Screen.Height;

    /// <summary>Ends the current step, whatever it waits for. Returns false if there is nothing to skip.</summary>
    public bool SkipStep()
    {
        bool wasBlocked = overallRaycastBlocker.Active;
        if (!tutorialCanvas.Visible || activeTutorialSequence.Count == 0 && !wasBlocked)
            return false;
        if (activeTutorialSequence is [var step, ..])
            End(step, continues: true);
        // Allow clicks again, because the skipped step may have been the one that would have done this.
        overallRaycastBlocker.Active = false;
        return true;
    }

    /// <summary>
    /// Does what the current step asks for: continues, or presses the button that the player should click. Called when the player presses Enter.
    /// </summary>
    public void PerformStep()
    {
        if (!tutorialCanvas.Visible || completeStepDelay || delayBeforeNextStep || activeTutorialSequence is not [var step, ..])
            return;
        if (step.clickOnOutsideSkips)
        {
            OnCompleteTutorialStep(step);
            return;
        }
        if (step.FindTarget()?.Object.GetAllInChildren<Button>(includeInactive: false)
            .Find(button => button.Reacts && WithoutTutorial(() => button.Rect.IsReachable))
            is not { } button)
            return;
        if (step.clickOnFocusSkips)
            OnCompleteTutorialStep(step);
        button.Press();
    }

    /// <summary>Starts the oldest waiting tutorial whose target is visible. Drops tutorials whose target no longer exists.</summary>
    private void StartWaiting()
    {
        (List<TutorialData> Sequence, string Key)? next = null;
        for (int remaining = tutorialQueue.Count; remaining > 0; remaining--)
        {
            var waiting = tutorialQueue.Dequeue();
            if (next is null && (waiting.Sequence is not [var first, ..] || first.bringsTarget || IsInSight(first)))
                next = waiting;
            else if (waiting.Sequence is not [{ IsTargetGone: true }, ..])
                tutorialQueue.Enqueue(waiting);
        }
        if (next is { } found)
            StartTutorial(found.Sequence, found.Key);
    }

    private void SkipIfStuck()
    {
        blocked = overallRaycastBlocker.Active ? blocked + Time.RealStep : 0;
        if (blocked > Timeout)
            overallRaycastBlocker.Active = false;
        if (activeTutorialSequence is not [var step, ..])
            return;
        outOfReach = IsWithinReach(step) ? 0 : outOfReach + Time.RealStep;
        if (outOfReach > Timeout)
            SkipStep();
    }

    /// <summary>Ends the step if the player has moved the hero for long enough. Only applies to steps that a click anywhere would end.</summary>
    private void ContinueIfMoving(TutorialData step)
    {
        bool isMoving = IsMovingHero;
        hasMovedSinceBefore &= isMoving;
        if (isMoving && step.clickOnOutsideSkips && Time.Now - stepBegan >= (hasMovedSinceBefore ? ReadingSecondsWhileMoving : ReadingSeconds))
            OnCompleteTutorialStep(step);
    }

    /// <summary>
    /// Returns the button inside the cut-out that the player has pressed, if it is the target of this step or of a later one that waits for it. Such a button
    /// is clicked even though the step blocks clicks. Returns null for all others: pressing them only ends the step.
    /// </summary>
    private Button? FindPressedTarget(TutorialData step)
    {
        Button? button = null;
        if (completeStepDelay || delayBeforeNextStep || !step.blockRaycastThroughCutout
            || !WithoutTutorial(() => (button = Pointer.PartAt(Pointer.PressPosition)?.GetInParents<Button>()) is { Reacts: true }))
            return null;
        return IsIn(step, step.holdsButtons)
            || activeTutorialSequence.Exists(next => next.completeOnExternalAction && IsIn(next, isDeep: true)) ? button : null;

        bool IsIn(TutorialData of, bool isDeep) =>
            of.FindTarget() is { } target && (target == button!.Transform || isDeep && button.Transform.IsChildOf(target));
    }

    private void ClickPressedTarget()
    {
        var button = pressedButton!;
        pressedButton = null;
        if (activeTutorialSequence is not [{ blockRaycastThroughCutout: true } step, ..] || !button.Alive()
            || !button.Rect.ContainsScreenPoint(Pointer.Position))
            return;
        // The player has found the button before the tutorial asked for it. Drop the steps that only explain it. The rest waits until the window that now opens
        // has been closed, unless a later step waits for this very click.
        var rest = activeTutorialSequence.Skip(1).SkipWhile(next => next.clickOnOutsideSkips && next.FindTarget() == step.FindTarget()).ToList();
        if (rest.TrueForAll(static next => next.clickOnOutsideSkips))
        {
            activeTutorialSequence.RemoveRange(1, activeTutorialSequence.Count - 1);
            if (rest.Count > 0)
                tutorialQueue.Enqueue((rest, activeTutorialKey));
        }
        End(step, continues: true);
        completeStepDelay = false;
        button.Press();
        completeStepDelay = activeTutorialSequence.Count > 0;
    }

    /// <summary>
    /// Returns whether the player can complete the step. If a click anywhere ends it, its target only has to be active. Otherwise the target must react to
    /// clicks.
    /// </summary>
    private bool IsWithinReach(TutorialData step)
    {
        if (step.FindTarget() is not { } target)
            return step.targetTrackerForNullPrevention is null && !step.IsTargetGone;
        if (!target.Object.ActiveInHierarchy)
            return false;
        return step.clickOnOutsideSkips || target is not RectTransform rect
            || rect.Object.Get<Button>() is not { Reacts: false } && WithoutTutorial(() => rect.IsReachable);
    }

    /// <summary>Returns whether the step's target is visible and no window covers it.</summary>
    private bool IsInSight(TutorialData step)
    {
        if (!IsWithinReach(step))
            return false;
        if (step.FindTarget() is not RectTransform rect)
            return ST.Hero?.disabledByUi != true;
        var center = rect.ToScreen(rect.Area.Center);
        return new Rect(0, 0, Screen.Width, Screen.Height).Contains(center)
            && WithoutTutorial(() => Pointer.PartAt(center)?.Transform is not RectTransform top || !top.IsOverPageOf(rect));
    }

    /// <summary>Evaluates a condition as if the tutorial weren't on the screen.</summary>
    private bool WithoutTutorial(Func<bool> condition)
    {
        tutorialCanvas.Visible = false;
        bool result = condition();
        tutorialCanvas.Visible = true;
        return result;
    }

    /// <summary>Runs an action of a step. If it fails, for example because a window no longer exists, the tutorial continues.</summary>
    private void RunSafely(Action? action)
    {
        try
        {
            action?.Invoke();
        }
        catch (Exception e)
        {
            Log.Exception(e, this);
        }
    }
}
