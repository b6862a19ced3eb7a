using System.Numerics;

namespace Game;

// Lessons never stand in the way: they step aside for whoever stops the game, wait for their page, and go on
// by themselves where nobody can do what they ask for.
public partial class TutorialManager
{
    /// <summary>Real seconds without a reachable target, or without the lesson for which touches were blocked.</summary>
    private const float Patience = 2;

    /// <summary>By then a text is written, and who pushes the stick has read it.</summary>
    private const float Reading = 1.5f;

    /// <summary>Whoever never lets go of the stick need not do so for a lesson.</summary>
    private const float ReadingOnTheWay = 2.5f;

    /// <summary>Share of the picture's height.</summary>
    private const float ShortestDrag = 0.02f;

    private const float LightestPush = 0.3f;

    private float outOfReach, blocked;
    private double stepBegan;
    private bool isPushOld;

    /// <summary>In the light of a step that keeps touches from it.</summary>
    private Button? pressedButton;

    /// <summary>A finger or the stick wants to go on.</summary>
    private static bool IsPushing =>
        Keys.Stick.Length() > LightestPush || Pointer.IsHeld && Vector2.Distance(Pointer.Position, Pointer.PressPosition) > ShortestDrag * Screen.Height;

    /// <summary>Ends the present step whatever it waits for; false when there is none.</summary>
    public bool SkipStep()
    {
        bool wasBlocked = overallRaycastBlocker.Active;
        if (!tutorialCanvas.Visible || activeTutorialSequence.Count == 0 && !wasBlocked)
            return false;
        if (activeTutorialSequence is [var step, ..])
            End(step, goesOn: true);
        // The steps that would have freed the touches again are skipped, too.
        overallRaycastBlocker.Active = false;
        return true;
    }

    /// <summary>Enter does what the present step asks for: it turns the page, or presses the target's button.</summary>
    public void Obey()
    {
        if (!tutorialCanvas.Visible || completeStepDelay || delayBeforeNextStep || activeTutorialSequence is not [var step, ..])
            return;
        if (step.clickOnOutsideSkips)
        {
            OnCompleteTutorialStep(step);
            return;
        }
        if (step.FindTarget()?.Object.GetAllInChildren<Button>(false).Find(button => button.Reacts && Below(() => button.Rect.IsReachable)) is not { } asked)
            return;
        if (step.clickOnFocusSkips)
            OnCompleteTutorialStep(step);
        asked.Press();
    }

    /// <summary>The oldest waiting lesson whose page is there. Those of closed pages are gone with them.</summary>
    private void StartWaiting()
    {
        (List<TutorialData> Sequence, string Key)? next = null;
        for (int left = tutorialQueue.Count; left > 0; left--)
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

    private void GoOnIfStuck()
    {
        blocked = overallRaycastBlocker.Active ? blocked + Time.RealStep : 0;
        if (blocked > Patience)
            overallRaycastBlocker.Active = false;
        if (activeTutorialSequence is not [var step, ..])
            return;
        outOfReach = IsWithinReach(step) ? 0 : outOfReach + Time.RealStep;
        if (outOfReach > Patience)
            SkipStep();
    }

    /// <summary>Where a tap beside the light would do, walking on does, too; later if the stick was held before the step.</summary>
    private void GoOnWithHero(TutorialData step)
    {
        bool isPushing = IsPushing;
        isPushOld &= isPushing;
        if (isPushing && step.clickOnOutsideSkips && Time.Now - stepBegan >= (isPushOld ? ReadingOnTheWay : Reading))
            OnCompleteTutorialStep(step);
    }

    /// <summary>
    /// A press in the light turns the page. But a button that the lesson is about is clicked as if nothing lay over it:
    /// the step's own target, or what a later step waits for.
    /// </summary>
    private Button? LitButton(TutorialData step)
    {
        Button? button = null;
        if (completeStepDelay || delayBeforeNextStep || !step.blockRaycastThroughCutout
            || !Below(() => (button = Pointer.PartAt(Pointer.PressPosition)?.GetInParents<Button>()) is { Reacts: true }))
            return null;
        return IsIn(step, step.holdsButtons) || activeTutorialSequence.Exists(next => next.completeOnExternalAction && IsIn(next, true)) ? button : null;

        bool IsIn(TutorialData of, bool isDeep) =>
            of.FindTarget() is { } target && (target == button!.Transform || isDeep && button.Transform.IsChildOf(target));
    }

    private void ClickLitButton()
    {
        var button = pressedButton!;
        pressedButton = null;
        if (activeTutorialSequence is not [{ blockRaycastThroughCutout: true } step, ..] || !button.Alive() || !button.Rect.ContainsScreenPoint(Pointer.Position))
            return;
        // He has found the button by himself: the steps that only explain it are dropped. The rest waits until what opens now is closed, unless it
        // asks for this very press.
        var rest = activeTutorialSequence.Skip(1).SkipWhile(next => next.clickOnOutsideSkips && next.FindTarget() == step.FindTarget()).ToList();
        if (rest.TrueForAll(static next => next.clickOnOutsideSkips))
        {
            activeTutorialSequence.RemoveRange(1, activeTutorialSequence.Count - 1);
            if (rest.Count > 0)
                tutorialQueue.Enqueue((rest, activeTutorialKey));
        }
        End(step, goesOn: true);
        completeStepDelay = false;
        button.Press();
        completeStepDelay = activeTutorialSequence.Count > 0;
    }

    /// <summary>Steps that any tap ends only need something to show; the others need a target that reacts.</summary>
    private bool IsWithinReach(TutorialData step)
    {
        if (step.FindTarget() is not { } target)
            return step.targetTrackerForNullPrevention is null && !step.IsTargetGone;
        if (!target.Object.ActiveInHierarchy)
            return false;
        return step.clickOnOutsideSkips || target is not RectTransform rect
            || rect.Object.Get<Button>() is not { Reacts: false } && Below(() => rect.IsReachable);
    }

    /// <summary>Its target is shown, and no window lies over it.</summary>
    private bool IsInSight(TutorialData step)
    {
        if (!IsWithinReach(step))
            return false;
        if (step.FindTarget() is not RectTransform rect)
            return ST.Hero?.disabledByUi != true;
        var middle = rect.ToScreen(rect.Area.Center);
        return new Rect(0, 0, Screen.Width, Screen.Height).Contains(middle)
            && Below(() => Pointer.PartAt(middle)?.Transform is not RectTransform top || !top.IsOverPageOf(rect));
    }

    /// <summary>Asks as if there were no lessons.</summary>
    private bool Below(Func<bool> question)
    {
        tutorialCanvas.Visible = false;
        bool answer = question();
        tutorialCanvas.Visible = true;
        return answer;
    }

    /// <summary>What a lesson does beside its words may fail, for example at a page that is gone. The lesson goes on.</summary>
    private void Do(Action? action)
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
