using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>A banner that flies in, makes the edges of the screen flash red, and flies out again.</summary>
public class WarningController : Component
{
    private const float FlyDistance = 500;
    public Label warning = null!;
    public Image sign = null!;
    public Image band = null!;

    /// <summary>Seconds until the banner flies out.</summary>
    public float duration = 3;
    public string text = "";
    private Routine? pulse;

    public void Appear()
    {
        warning.Text = text;
        warning.TweenAlpha(1, 0.5).From(0);
        warning.Transform.TweenScale(1, 0.5).From(new Vector3(0.5f)).Ease(Ease.OutBack)
            .OnEnd(() => warning.Transform.TweenScale(1.1f, 0.25).Ease(Ease.InOutBack).Loops(-1, LoopMode.BackAndForth));
        band.TweenAlpha(1, 0.5).From(0);
        band.Transform.TweenLocalX(0, 0.5).From(-FlyDistance).Ease(Ease.OutBack);
        sign.TweenAlpha(1, 0.5).From(0);
        sign.Transform.TweenScale(1, 0.5).From(new Vector3(0.5f)).Ease(Ease.OutBack);
        pulse = Run(Pulse());
        this.CallAfter(Disappear, duration);
    }

    public void Disappear()
    {
        pulse?.Stop();
        foreach (Graphic part in new Graphic[] { sign, warning, band })
        {
            Tweens.Stop(part);
            Tweens.Stop(part.Transform);
            part.TweenAlpha(0, 0.5);
        }
        warning.Transform.TweenScale(0.5f, 0.5).Ease(Ease.InBack).OnEnd(Object.Destroy);
        band.Transform.TweenLocalX(FlyDistance, 0.5).Ease(Ease.InBack);
        sign.Transform.TweenScale(0.5f, 0.5).Ease(Ease.InBack);
    }

    public IEnumerator Pulse()
    {
        while (true)
        {
            ST.UIManager.Pulse(Color.Red, 0.075f, 0.25f);
            yield return Wait.Seconds(0.1);
        }
    }
}
