using System.Numerics;

namespace Game;

/// <summary>Shows where the hero will land: a line from him down to the ground, and a ring there.</summary>
public class LabyrinthPositionCircle : Component
{
    private const double FadeSeconds = 0.5;
    private const float Radius = 0.6f, Thickness = 0.3f;

    public LineRenderer lineRenderer = null!;
    public GroundShape disc = null!;

    private Color lineColor, lineEndColor;
    private bool isDiscShown, isLineShown;

    protected override void Created()
    {
        lineColor = lineRenderer.Color;
        lineEndColor = lineRenderer.EndColor;
        Hide();
    }

    protected override void Frame() => disc.DashOffset -= Time.Step;

    public void Hide()
    {
        lineRenderer.Object.Active = disc.Object.Active = isDiscShown = isLineShown = false;
    }

    public void Show(Vector3 hero, Vector3 ground, bool withDisc)
    {
        Transform.Position = ground;
        lineRenderer.SetPoints(ground, hero);
        lineRenderer.Object.Active = true;
        disc.Object.Active = withDisc;
        if (withDisc && !isDiscShown)
        {
            Tweens.Stop(disc);
            Tweens.To(disc, () => disc.Radius, value => disc.Radius = value, Radius, FadeSeconds).From(0).Ease(Ease.OutCubic);
            Tweens.To(disc, () => disc.Thickness, value => disc.Thickness = value, Thickness, FadeSeconds).From(0).Ease(Ease.OutCubic);
        }
        if (!isLineShown)
        {
            Tweens.Stop(lineRenderer);
            Tweens.To(lineRenderer, () => lineRenderer.Color, value => lineRenderer.Color = value, lineColor, FadeSeconds).From(new Color(1, 1, 1, 0))
                .Ease(Ease.OutCubic);
            Tweens.To(lineRenderer, () => lineRenderer.EndColor, value => lineRenderer.EndColor = value, lineEndColor, FadeSeconds).From(new Color(1, 1, 1, 0))
                .Ease(Ease.OutCubic);
        }
        isDiscShown = withDisc;
        isLineShown = true;
    }
}
