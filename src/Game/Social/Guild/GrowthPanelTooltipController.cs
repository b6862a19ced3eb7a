using System.Numerics;

namespace Game;

/// <summary>Tooltip that shows what a guild level gives and requires.</summary>
public class GrowthPanelTooltipController : Component
{
    public Label title = null!;
    public Label description = null!;
    public Label requirements = null!;
    public Image checkmark = null!;
    public CanvasGroup canvasGroup = null!;

    [NotAuthored] public int level;
    [NotAuthored] public bool feature;

    public RectTransform Rect => (RectTransform)Transform;

    protected override void Created()
    {
        canvasGroup.TweenAlpha(1, 0.35).From(0);
        var scale = Transform.LocalScale;
        Tweens.Sequence(Transform)
            .Append(Transform.TweenScale(scale * new Vector3(1.075f, 0.925f, 1), 0.09))
            .Append(Transform.TweenScale(scale * new Vector3(0.925f, 1.075f, 1), 0.09))
            .Append(Transform.TweenScale(scale, 0.135));
    }

    public void SetUp(string heading, string desc, string req, float fontSize)
    {
        title.Text = heading;
        description.Text = desc;
        requirements.Text = req;
        description.FontSize = fontSize;
        if (req.Length == 0)
            ((RectTransform)description.Transform).OffsetMin = new(30, 24);
    }

    public void SetCheckmark(bool isShown) => checkmark.Object.Active = isShown;
}
