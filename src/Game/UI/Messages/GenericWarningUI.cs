namespace Game;

/// <summary>A short warning with a pulsing headline. It disappears after a few seconds.</summary>
public class GenericWarningUI : Component
{
    public CanvasGroup canvasGroup = null!;
    public Label mainText = null!;
    public Label detailText = null!;
    [NotAuthored] public bool destroyOnComplete;

    /// <param name="color3">Color of the detail line.</param>
    public void SetText(string mainTxt, string detailTxt, Color? color1, Color? color3, bool destroyOnComplete = true)
    {
        mainText.Text = mainTxt;
        if (color1 is { } head)
            mainText.Color = head;
        if (color3 is { } detail)
            detailText.Color = detail;
        this.destroyOnComplete = destroyOnComplete;

        detailText.TweenText(detailTxt, 1);
        mainText.TweenColor(Color.Red, 0.4).From(new Color(0.35f, 0, 0)).Loops(-1, LoopMode.BackAndForth);
        detailText.TweenAlpha(1, 0.25).Relative().Delay(1.5).Loops(-1);
        canvasGroup.TweenAlpha(0, 0.2).Delay(3).OnEnd(() =>
        {
            if (this.destroyOnComplete)
                Object.Destroy();
        });
    }

    protected override void FirstFrame()
    {
        canvasGroup.TweenAlpha(1, 0.5).From(0);
        mainText.Transform.TweenScale(1.125f, 3).Ease(Ease.Linear);
    }
}
