using System.Numerics;

namespace Game;

/// <summary>
/// Leads the player through tutorials step by step: the screen darkens except for the target, a finger points at it, and a text explains it.
/// Only one tutorial runs at a time. To show one only once per save, check <see cref="IsTutorialCompleted"/> before you queue it.
/// <code>
/// ST.TutorialManager.QueueTutorial([
///     new(forge.Transform, TutorialTargetType.RectTransformSSOverlay, text, new(20, 20), default, StepEnd.TapOnTarget),
/// ], "ForgeTutorial");
/// </code>
/// </summary>
public partial class TutorialManager : Component
{
    /// <summary>Seconds from the start of a step until the player can end it.</summary>
    private const float GraceSeconds = 0.5f;

    private const float FadeOutSeconds = 0.35f;

    /// <summary>Covers the whole canvas. All positions are relative to it.</summary>
    public RectTransform calculationRect = null!;

    public Canvas tutorialCanvas = null!;

    /// <summary>Fades the whole window.</summary>
    public CanvasGroup canvasGroup = null!;

    /// <summary>Blocks clicks on everything under the cut-out while it is active.</summary>
    public SceneObject raycastBlockerThoughCutout = null!;

    /// <summary>Blocks clicks on everything under the tutorials while it is active, even between two tutorials.</summary>
    public SceneObject overallRaycastBlocker = null!;

    public SceneObject tutorialWindow = null!;

    /// <summary>Text of the current step. The note around it has the same size plus a margin.</summary>
    public Label title = null!;
    public RectTransform note = null!;
    public SignSwing noteSwing = null!;

    /// <summary>Shown at the corner of the note as soon as a click anywhere continues.</summary>
    public SceneObject continueSign = null!;

    public RectTransform finger = null!;
    public Image fingerImage = null!;

    /// <summary>The cut-out around the target.</summary>
    public RectTransform focusArea = null!;

    /// <summary>The outline of the cut-out.</summary>
    public SpotlightRim focusAreaVisual = null!;

    public SpotlightShade dimmer = null!;

    /// <summary>Receives the clicks outside the cut-out.</summary>
    public Button onCompleteTapListener = null!;

    [NotAuthored] public readonly Queue<(List<TutorialData> Sequence, string Key)> tutorialQueue = [];

    /// <summary>The current step and those that follow it. This is the list that the caller has passed: completed steps are removed from it.</summary>
    [NotAuthored] public List<TutorialData> activeTutorialSequence = [];

    [NotAuthored] public int activeTutorialTotalSteps;
    [NotAuthored] public string activeTutorialKey = "";

    /// <summary>Whether a tutorial is running or fading out.</summary>
    [NotAuthored] public bool tutorialActive;

    /// <summary>Whether the step has just started, so that the player can't end it yet.</summary>
    [NotAuthored] public bool completeStepDelay;

    /// <summary>Whether the player has completed the step, but its delay isn't over yet.</summary>
    [NotAuthored] public bool delayBeforeNextStep;

    /// <summary>Whether a press inside the cut-out ends the step.</summary>
    [NotAuthored] public bool tapListen;

    /// <summary>Raised when a tutorial has been completed. Argument: its key.</summary>
    public Event<string> OnTutorialComplete = new();

    private static bool IsCelebrating => ST.UIManager.OrNull()?.isCelebrating == true;

    /// <summary>Whether the game is paused. Tutorials are then hidden, because their delays and animations don't advance.</summary>
    private static bool IsTimeStopped => Time.Scale == 0;

    private static OrderedDictionary<string, bool> completedTutorials => ST.SaveManager.playerProgressData.tutorialProgressData;

    protected override void Created()
    {
        RootManager.tutorialManager = this;
        tutorialWindow.Active = false;
    }

    protected override void Frame()
    {
        tutorialCanvas.Visible = !IsTimeStopped;
        if (IsTimeStopped)
            return;
        if (!tutorialActive && !IsCelebrating)
            StartWaiting();
        SkipIfStuck();
        if (activeTutorialSequence is not [var step, ..])
            return;
        SnapActiveStepToCalculatedPosition();
        KeepTextWithinTheScreen();
        ContinueIfMoving(step);
        if (activeTutorialSequence.Count > 0 && tapListen && Pointer.WasPressed && focusArea.ContainsScreenPoint(Pointer.PressPosition))
        {
            pressedButton = FindPressedTarget(activeTutorialSequence[0]);
            if (pressedButton is null)
                OnCompleteTutorialStep(activeTutorialSequence[0]);
        }
        if (pressedButton is not null && !Pointer.IsHeld)
            ClickPressedTarget();
    }

    public bool IsTutorialCompleted(string tutorialKey) => completedTutorials.GetValueOrDefault(tutorialKey);

    public void MarkAsCompleteTutorial(string tut)
    {
        completedTutorials[tut] = true;
        SaveTutorialProgress();
    }

    public void SaveTutorialProgress() => ST.SaveManager.SavePlayerProgressData();

    /// <summary>Starts a tutorial, or queues it if it can't start yet, for example because another one is running.</summary>
    public void QueueTutorial(List<TutorialData> tutorialSequence, string tutorialKey)
    {
        if (tutorialActive || IsCelebrating || IsTimeStopped)
            tutorialQueue.Enqueue((tutorialSequence, tutorialKey));
        else
            StartTutorial(tutorialSequence, tutorialKey);
    }

    public void StartTutorial(List<TutorialData> tutorialSequence, string tutorialKey)
    {
        if (tutorialActive)
        {
            Log.Error("A Tutorial is already active, you can't start a new tutorial before the current one is completed. This should not happen.");
            return;
        }
        delayBeforeNextStep = false;
        activeTutorialTotalSteps = tutorialSequence.Count;
        raycastBlockerThoughCutout.Active = false;
        activeTutorialKey = tutorialKey;
        tutorialActive = true;
        tutorialWindow.Active = true;
        activeTutorialSequence = tutorialSequence;
        Tweens.Stop(canvasGroup);
        canvasGroup.Alpha = 1;
        canvasGroup.BlocksTouches = true;
        RunTutorialStep();
    }

    /// <summary>Ends the current step if it is waiting for an action. Call this when the player has done what it asks for.</summary>
    public void OnExternalActionTriggered()
    {
        if (tutorialActive && activeTutorialSequence is [{ completeOnExternalAction: true } step, ..])
            OnCompleteTutorialStep(step);
    }

    public void OnCompleteTutorialStep(TutorialData currentStep, bool forced = false)
    {
        if (activeTutorialSequence.Count == 0 || !forced && (completeStepDelay || delayBeforeNextStep))
            return;
        if (!forced && currentStep.delayBeforeNextStep > 0)
        {
            delayBeforeNextStep = true;
            this.CallAfter(() => End(currentStep, continues: true), currentStep.delayBeforeNextStep);
            return;
        }
        End(currentStep, continues: !forced);
    }

    /// <summary>Not used by the game: ends the running tutorial immediately. The remaining steps still run their actions for the end of the step.</summary>
    public void ForceFinishActiveTutorialSequence()
    {
        if (activeTutorialSequence.Count == 0)
            return;
        while (activeTutorialSequence.Count > 0)
            OnCompleteTutorialStep(activeTutorialSequence[0], forced: true);
        Finish();
    }

    private void End(TutorialData step, bool continues)
    {
        // The step may already have ended during its delay.
        if (activeTutorialSequence.Count == 0 || activeTutorialSequence[0] != step)
            return;
        raycastBlockerThoughCutout.Active = false;
        tapListen = false;
        ReturnCamera(step);
        RunSafely(step.onComplete);
        activeTutorialSequence.RemoveAt(0);
        if (continues)
            RunTutorialStep();
    }

    private void Finish()
    {
        // Let the player click while the window fades out.
        canvasGroup.BlocksTouches = false;
        canvasGroup.TweenAlpha(0, FadeOutSeconds).OnEnd(() =>
        {
            raycastBlockerThoughCutout.Active = false;
            completedTutorials[activeTutorialKey] = true;
            if (ST.GameplayManager.player.Alive())
                ST.GameplayManager.player.teaching.Set(this, false);
            OnTutorialComplete.Raise(activeTutorialKey);
            tutorialWindow.Active = false;
            tutorialActive = false;
            SaveTutorialProgress();
        });
    }

    private void RunTutorialStep()
    {
        if (activeTutorialSequence.Count == 0)
        {
            Finish();
            return;
        }
        var step = activeTutorialSequence[0];
        outOfReach = 0;
        stepBegan = Time.Now;
        hasMovedSinceBefore = IsMovingHero;
        bool isFirst = activeTutorialSequence.Count == activeTutorialTotalSteps;
        if (step.completeOnStartInstead)
            MarkAsCompleteTutorial(activeTutorialKey);
        Appear(step, isFirst);
        if (ST.GameplayManager.player.Alive())
            ST.GameplayManager.player.teaching.Set(this, true);
        MoveCamera(step);
        RunSafely(step.onStart);
        onCompleteTapListener.Click.Clear();
        raycastBlockerThoughCutout.Active = true;
        tapListen = step.clickOnFocusSkips;
        delayBeforeNextStep = false;
        if (step.clickOnOutsideSkips)
            onCompleteTapListener.Click.Add(() => OnCompleteTutorialStep(step));
        completeStepDelay = true;
        this.CallAfter(() =>
        {
            raycastBlockerThoughCutout.Active = step.blockRaycastThroughCutout;
            completeStepDelay = false;
            continueSign.Active = step.ShowsContinueSign;
        }, GraceSeconds);
    }

    private void Appear(TutorialData step, bool isFirst)
    {
        Tweens.Stop(fingerImage);
        Tweens.Stop(dimmer);
        Tweens.Stop(focusAreaVisual);
        SetFingerImage(step);
        focusAreaVisual.TweenAlpha(1, 0.5).From(0).OnEnd(() => focusAreaVisual.TweenAlpha(0.5f, 0.25).Loops(-1, LoopMode.BackAndForth));
        dimmer.TweenAlpha(step.dimMax, 0.5).From(isFirst ? 0 : 0.9f);
        ST.AudioManager.PlaySound(isFirst ? "TutorialAppearFirst" : "TutorialAppear");
        Tweens.Stop(title);
        note.Object.Active = step.tutorialText.Length > 0;
        noteSwing.Play();
        continueSign.Active = false;
        title.TweenText(step.tutorialText, 1.25).Delay(0.25).OnStep(
            static _ => ST.AudioManager.PlaySound("TutorialLetter", volumeScale: 1, doPitch: Rng.Between(0.25f, 0.35f)));
        title.TweenAlpha(1, 0.5).From(0);
        // Position the step immediately. Otherwise the note would have the wrong size in the first frame.
        SnapActiveStepToCalculatedPosition();
        KeepTextWithinTheScreen();
        if (isFirst)
        {
            fingerImage.TweenAlpha(0.975f, 1).From(0);
            Tweens.Stop(finger);
            finger.TweenScale(1, 0.75).From(new Vector3(2)).OnEnd(() => finger.TweenScale(1.15f, 0.5).Loops(-1, LoopMode.BackAndForth));
        }
        Tweens.Stop(focusAreaVisual.Rect);
        focusAreaVisual.Rect.TweenScale(1, 0.55).From(new Vector3(2));
    }
}
