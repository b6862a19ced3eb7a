using System.Collections;

namespace Game;

/// <summary>Shows the result of a run in the proving grounds: soul gems, highest wave and checkpoint.</summary>
public class ProvingGroundsEndUi : ResultWindow
{
    public CanvasGroup mainCanvasGroup = null!;
    public RectTransform resultGroup = null!;
    public RectTransform provingGroundsIcon = null!;
    public RectTransform shadowImage = null!;
    public UiSparks poofVfx = null!;
    public UiSparks highScoreVfx = null!;
    public CanvasGroup resultStatsGroup = null!;
    public Label rewardsCollectedText = null!;
    public CanvasGroup highestWaveGroup = null!;
    public Label highestWaveText = null!;
    public Label highestWaveDiffText = null!;
    public CanvasGroup checkpointGroup = null!;
    public Label checkPointText = null!;
    public Label checkpointDiffText = null!;
    public CanvasGroup continueButtonGroup = null!;
    public Button continueButton = null!;

    protected override void Created() =>
        resultStatsGroup.Object.Active = highestWaveGroup.Object.Active = checkpointGroup.Object.Active = continueButtonGroup.Object.Active = false;

    private Action? callback;

    protected override CanvasGroup Content => mainCanvasGroup;

    protected override (float Seconds, float Size) Exit => (0.3f, 1.1f);

    protected override void Closing() => callback?.Invoke();

    public void Open(int highestWaveBefore, int highestWaveAfter, int checkpointBefore, int checkPointAfter, int collectedRewards, Action? callback)
    {
        this.callback = callback;
        continueButton.Click.Add(Close);
        Fill(highestWaveText, highestWaveDiffText, highestWaveBefore, highestWaveAfter);
        Fill(checkPointText, checkpointDiffText, checkpointBefore, checkPointAfter);
        mainCanvasGroup.Transform.TweenScale(1, 0.3).From(1.1f);
        mainCanvasGroup.TweenAlpha(1, 0.3).From(0);
        shadowImage.TweenScale(1, 0.3).From(0.1f);
        ST.AudioManager.PlaySound("Swing1", isForced: true);
        FallingImage.Drop(provingGroundsIcon, poofVfx);
        Run(ShowScores(collectedRewards));
    }

    private static void Fill(Label value, Label difference, int before, int after)
    {
        value.Text = $"{after}";
        difference.Text = $"<color=green>+{after - before} <sprite name=\"risen\"></color>";
        difference.Object.Active = after > before;
    }

    private IEnumerator ShowScores(int rewards)
    {
        const double countSeconds = 1.65;
        yield return Wait.Seconds(1);
        resultGroup.TweenAnchored(new(0, 360), 0.5);
        yield return Wait.Seconds(0.35);
        Appear(resultStatsGroup);
        rewardsCollectedText.CountUp(rewards, countSeconds);
        yield return Wait.Seconds(countSeconds);
        rewardsCollectedText.TweenColor(Color.White, 0.5).From(ST.Good);
        ST.AudioManager.PlaySound("Positive");
        highScoreVfx.Burst(70);
        yield return Wait.Seconds(0.5);
        Appear(highestWaveGroup);
        Appear(checkpointGroup);
        yield return Wait.Seconds(0.5);
        Appear(continueButtonGroup);
    }

    private static void Appear(CanvasGroup group)
    {
        group.Object.Active = true;
        group.Transform.TweenScale(1, 0.3).From(1.1f);
        group.TweenAlpha(1, 0.3).From(0);
    }
}
