using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>A puzzle of plates on the ground that the hero must step on in the right order.</summary>
public class RunePuzzleController : WorldPuzzleController
{
    private const float PunishmentShare = 0.75f;

    /// <summary>Parent of the plates. Hidden until the lock is open.</summary>
    public Transform runesParent = null!;

    /// <summary>Shown once the puzzle is solved.</summary>
    public List<SceneObject> activeOnComplete = [];

    [NotAuthored] public List<RuneStep> runes = [];

    /// <summary>Index of the next plate in the right order.</summary>
    [NotAuthored] public int currentStepIndex;

    /// <summary>Whether the plates don't react, because the puzzle is showing a mistake or its solution.</summary>
    [NotAuthored] public bool puzzleLocked;
    [NotAuthored] public RuneStep? lastSteppedRune;

    protected override void Created()
    {
        base.Created();
        runes = [.. Object.GetAllInChildren<RuneStep>()];
        // Hide the plates before the terrain calculates the shadows of the objects on it.
        runesParent.Object.Active = false;
        ShowSolvedParts(false);
    }

    protected override void OnStateChange()
    {
        runesParent.Object.Active = puzzleState is PuzzleState.Unlocked or PuzzleState.Completed;
        ShowSolvedParts(puzzleState == PuzzleState.Completed);
        foreach (var rune in runes)
            if (puzzleState == PuzzleState.Unlocked)
                rune.SetColor(RuneStep.Dark, 2);
            else if (puzzleState == PuzzleState.Completed)
                rune.SetColor(RuneStep.Solved, RuneStep.Glow);
    }

    private void ShowSolvedParts(bool isSolved)
    {
        foreach (var part in activeOnComplete)
            part.Active = isSolved;
    }

    protected override void AnimateParts()
    {
        foreach (var part in runesParent.Children.ToArray())
        {
            var size = part.LocalScale;
            part.LocalScale = Vector3.Zero;
            part.TweenScale(size, Rng.Between(0.5f, 1)).Delay(Rng.Between(0, 0.5f)).Ease(Ease.OutBack).OnStart(() => ST.Puff(part.Position, Rng.Between(1, 3f)));
        }
    }

    public void OnRuneStepped(RuneStep rune)
    {
        if (puzzleLocked || puzzleState != PuzzleState.Unlocked || !ST.GameplayManager.IsInGame() || rune == lastSteppedRune)
            return;
        rune.Press(() => CheckRune(rune));
    }

    private void CheckRune(RuneStep rune)
    {
        if (puzzleLocked)
            return;
        if (rune.runeIndex != currentStepIndex)
        {
            Punish(rune);
            return;
        }
        rune.SetColor(RuneStep.Right, RuneStep.Glow);
        currentStepIndex++;
        lastSteppedRune = rune;
        ST.AudioManager.PlaySound("RuneStep", isForced: true);
        ST.AudioManager.PlaySound("StepCorrect", isForced: true);
        if (currentStepIndex == runes.Count)
            Run(Succeed());
    }

    private void Punish(RuneStep rune)
    {
        var hub = ST.GameplayManager;
        hub.hapticController.Haptic();
        ST.AudioManager.PlaySound("StepFail", isForced: true);
        hub.player.TakeDamage(hub.player.stats.GetActualStatCapped(Stat.MaxHp) * PunishmentShare, ignoreArmor: true, ignoreFloatingText: true);
        ST.FloatingTextManager.ShowFloatingText(Transform.Position, ST.Text("oops"), 2.75f, 7.75f, color: Color.Red, type: FloatingTextType.Notification);
        rune.SetColor(RuneStep.Wrong, RuneStep.Glow);
        Run(StartOver());
    }

    private IEnumerator StartOver()
    {
        puzzleLocked = true;
        yield return Wait.Seconds(1.5);
        lastSteppedRune = null;
        ResetPuzzleVisuals();
    }

    private IEnumerator Succeed()
    {
        puzzleLocked = true;
        foreach (var rune in runes)
            rune.SetColor(RuneStep.Solved, RuneStep.Glow);
        yield return Wait.Seconds(1);
        SetState(PuzzleState.Completed, triggerSave: true);
        puzzleLocked = false;
    }

    public void ResetPuzzleVisuals()
    {
        currentStepIndex = 0;
        puzzleLocked = false;
        foreach (var rune in runes)
            rune.ResetVisual();
    }
}
