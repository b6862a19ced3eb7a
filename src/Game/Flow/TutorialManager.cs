using System.Numerics;

namespace Game;

/// <summary>
/// Leads a player step by step: the screen darkens but for what matters now, a finger points there and a text tells why.
/// Sequences run one at a time, each once a save where the caller asks <see cref="IsTutorialCompleted"/> first.
/// <code>
/// ST.TutorialManager.QueueTutorial([
///     new(forge.Transform, TutorialTargetType.RectTransformSSOverlay, text, new(20, 20), default, StepEnd.TapOnTarget),
/// ], "ForgeTutorial");
/// </code>
/// </summary>
public partial class TutorialManager : Component
{
    /// <summary>Seconds at the start of a step in which nothing ends it.</summary>
    private const float Grace = 0.5f;

    private const float FadeOut = 0.35f;

    /// <summary>Spans the canvas; all places are counted in it.</summary>
    public RectTransform calculationRect = null!;

    public Canvas tutorialCanvas = null!;

    /// <summary>Fades the whole window.</summary>
    public CanvasGroup canvasGroup = null!;

    /// <summary>While active nothing under the cut-out can be touched.</summary>
    public SceneObject raycastBlockerThoughCutout = null!;

    /// <summary>While active nothing under the tutorials can be touched, between two sequences too.</summary>
    public SceneObject overallRaycastBlocker = null!;

    public SceneObject tutorialWindow = null!;

    /// <summary>The text of the step, on a paper of just its size.</summary>
    public Label title = null!;
    public RectTransform note = null!;
    public SignSwing noteSwing = null!;

    public RectTransform finger = null!;
    public Image fingerImage = null!;

    /// <summary>The cut-out.</summary>
    public RectTransform focusArea = null!;

    /// <summary>Its outline.</summary>
    public SpotlightRim focusAreaVisual = null!;

    public SpotlightShade dimmer = null!;

    /// <summary>Hears the taps beside the cut-out.</summary>
    public Button onCompleteTapListener = null!;

    [NotAuthored] public readonly Queue<(List<TutorialData> Sequence, string Key)> tutorialQueue = [];

    /// <summary>Steps still to come, the present one first. It is the caller's own list.</summary>
    [NotAuthored] public List<TutorialData> activeTutorialSequence = [];

    [NotAuthored] public int activeTutorialTotalSteps;
    [NotAuthored] public string activeTutorialKey = "";

    /// <summary>A sequence is running or fading out.</summary>
    [NotAuthored] public bool tutorialActive;

    [NotAuthored] public bool completeStepDelay;

    /// <summary>The step is over and waits for its delay.</summary>
    [NotAuthored] public bool delayBeforeNextStep;

    /// <summary>A press inside the cut-out ends the step.</summary>
    [NotAuthored] public bool tapListen;

    /// <summary>With the key.</summary>
    public event Action<string>? OnTutorialComplete;

    private static bool IsCelebrating => ST.UIManager.OrNull()?.isCelebrating == true;

    /// <summary>Whoever stops the game has the screen, and lessons could not end.</summary>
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
        GoOnIfStuck();
        if (activeTutorialSequence is not [var step, ..])
            return;
        SnapActiveStepToCalculatedPosition();
        KeepTextWithinTheScreen();
        GoOnWithHero(step);
        if (activeTutorialSequence.Count > 0 && tapListen && Pointer.WasPressed && focusArea.ContainsScreenPoint(Pointer.PressPosition))
        {
            pressedButton = LitButton(activeTutorialSequence[0]);
            if (pressedButton is null)
                OnCompleteTutorialStep(activeTutorialSequence[0]);
        }
        if (pressedButton is not null && !Pointer.IsHeld)
            ClickLitButton();
    }

    public bool IsTutorialCompleted(string tutorialKey) => completedTutorials.GetValueOrDefault(tutorialKey);

    public void MarkAsCompleteTutorial(string tut)
    {
        completedTutorials[tut] = true;
        SaveTutorialProgress();
    }

    public void SaveTutorialProgress() => ST.SaveManager.SavePlayerProgressData();

    /// <summary>Runs the steps now, or as soon as those before them are through.</summary>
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

    /// <summary>The game reports that what the present step waits for has happened.</summary>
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
            this.CallAfter(() => End(currentStep, goesOn: true), currentStep.delayBeforeNextStep);
            return;
        }
        End(currentStep, goesOn: !forced);
    }

    /// <summary>Ends the running sequence at once; the steps that were left still do what they do at their end.</summary>
    public void ForceFinishActiveTutorialSequence()
    {
        if (activeTutorialSequence.Count == 0)
            return;
        while (activeTutorialSequence.Count > 0)
            OnCompleteTutorialStep(activeTutorialSequence[0], forced: true);
        Finish();
    }

    private void End(TutorialData step, bool goesOn)
    {
        // A forced end may have been quicker than the step's delay.
        if (activeTutorialSequence.Count == 0 || activeTutorialSequence[0] != step)
            return;
        raycastBlockerThoughCutout.Active = false;
        tapListen = false;
        Do(step.onComplete);
        activeTutorialSequence.RemoveAt(0);
        if (goesOn)
            RunTutorialStep();
    }

    private void Finish()
    {
        // The hero walks on while the window fades.
        canvasGroup.BlocksTouches = false;
        canvasGroup.TweenAlpha(0, FadeOut).OnEnd(() =>
        {
            raycastBlockerThoughCutout.Active = false;
            completedTutorials[activeTutorialKey] = true;
            if (ST.GameplayManager.player.Alive())
                ST.GameplayManager.player.disabledByTutorial = false;
            OnTutorialComplete?.Invoke(activeTutorialKey);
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
        (outOfReach, stepBegan, isPushOld) = (0, Time.Now, IsPushing);
        bool isFirst = activeTutorialSequence.Count == activeTutorialTotalSteps;
        if (step.completeOnStartInstead)
            MarkAsCompleteTutorial(activeTutorialKey);
        Appear(step, isFirst);
        if (ST.GameplayManager.player.Alive())
            ST.GameplayManager.player.disabledByTutorial = true;
        Do(step.onStart);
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
        }, Grace);
    }

    private void Appear(TutorialData step, bool isFirst)
    {
        Tweens.Stop(fingerImage);
        Tweens.Stop(dimmer);
        Tweens.Stop(focusAreaVisual);
        Dress(step);
        focusAreaVisual.TweenAlpha(1, 0.5).From(0).OnEnd(() => focusAreaVisual.TweenAlpha(0.5f, 0.25).Loops(-1, LoopMode.BackAndForth));
        dimmer.TweenAlpha(step.dimMax, 0.5).From(isFirst ? 0 : 0.9f);
        ST.AudioManager.PlaySound(isFirst ? "TutorialAppearFirst" : "TutorialAppear");
        Tweens.Stop(title);
        note.Object.Active = step.tutorialText.Length > 0;
        noteSwing.Play();
        title.TweenText(step.tutorialText, 1.25).Delay(0.25).OnStep(static _ => ST.AudioManager.PlaySound("TutorialLetter", 1, Rng.Between(0.25f, 0.35f)));
        title.TweenAlpha(1, 0.5).From(0);
        // The paper is as large as these words from the first picture on.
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
