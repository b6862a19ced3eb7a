using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>The loading screen. It covers everything, until a growing hole reveals the game again.</summary>
public class LoadingController : Component
{
    /// <summary>Text keys of the tips, which are shown in turn.</summary>
    private static readonly string[] tips =
    [
        "loading_tip", "loading_tip_stagger", "loading_tip_loot", "loading_tip_salvage", "loading_tip_goblin", "loading_tip_buildings",
    ];

    private static int nextTip;

    public Image[] clouds = [];

    /// <summary>The hole is as wide as this rectangle.</summary>
    public RectTransform rect = null!;
    public Slider slider = null!;
    public Label tip = null!;
    public CanvasGroup canvasGroup = null!;

    /// <summary>Lets clicks pass through the hole.</summary>
    public TouchHole filter = null!;

    public ScreenWipe sky = null!;
    public Hill hill = null!;

    /// <summary>Images of the destination, which are on the hill.</summary>
    public Image landmark = null!;
    public Image inhabitant = null!;

    /// <summary>Called when the screen has appeared.</summary>
    [NotAuthored] public Action? invokeOnComplete;

    /// <summary>Whether the screen stays until <see cref="LoadingFinish"/> is called.</summary>
    [NotAuthored] public bool isIndefinite;

    /// <summary>The tip to show. Null for one of the standard tips, empty for none.</summary>
    [NotAuthored] public string? overrideTip;
    [NotAuthored] public bool appeared;
    [NotAuthored] public bool finished;

    /// <summary>
    /// Shows the screen and, unless it is indefinite, closes it again. Runs on real time. Otherwise the screen would stay if something pauses the game.
    /// </summary>
    public IEnumerator Started()
    {
        Object.Active = true;
        LoadingAppear();
        if (isIndefinite)
            yield break;
        yield return Wait.RealSeconds(0.5);
        if (!isIndefinite)
            LoadingFinish();
    }

    /// <summary>Shows the place the hero is traveling to.</summary>
    /// <param name="key">Key in <see cref="JourneyData.places"/>. Without an entry, the screen keeps its default appearance.</param>
    public void ShowPlace(string key)
    {
        // Keep the sky dark at any time of day, because the texts are light.
        const float skyMiddle = 0.75f, skyEdge = 0.3f, hillTop = 0.95f, hillFoot = 0.3f, saturation = 1.7f;
        if (!Data.Single<JourneyData>().places.TryGetValue(key, out var place))
            return;
        var land = Land.Parse(place.land);
        (sky.middle, sky.edge) = (Shade(land.Sky, skyMiddle), Shade(land.Sky, skyEdge));
        (hill.top, hill.foot) = (Shade(land.Wash, hillTop), Shade(land.Wash, hillFoot));
        landmark.Sprite = place.landmark;
        inhabitant.Sprite = place.inhabitant;
        hill.Object.Active = true;
        // In a landscape window there is no space below the texts, so the images are next to them.
        var beside = new Vector2(440, -95);
        if (ST.UIManager.GetSize() is { X: var width, Y: var height } && width > height)
        {
            ((RectTransform)landmark.Transform).AnchoredPosition += beside with { X = -beside.X };
            ((RectTransform)inhabitant.Transform).AnchoredPosition += beside;
        }

        static Color Shade(Color color, float share)
        {
            float gray = (color.R + color.G + color.B) / 3;
            return new(Shaded(color.R), Shaded(color.G), Shaded(color.B));

            float Shaded(float value) => Maths.Clamp01(float.Lerp(gray, value, saturation) * share);
        }
    }

    public void LoadingAppear()
    {
        if (appeared)
            return;
        appeared = true;
        foreach (var cloud in clouds)
            cloud.Transform.TweenScale(1.2f, 0.35).RealTime();
        filter.Enabled = false;
        tip.Text = overrideTip ?? ST.Text(tips[nextTip++ % tips.Length]);
        slider.TweenValue(0.5f, 0.3).Delay(0.2).RealTime();
        canvasGroup.TweenAlpha(1, 0.3).From(0).RealTime();
        this.CallAfter(() => invokeOnComplete?.Invoke(), 0.3f, isTimeScaleDependent: false);
    }

    public void LoadingFinish()
    {
        if (finished || !this.Alive())
            return;
        finished = true;
        Scene.TellCovered();
        var size = ST.UIManager.GetSize() + new Vector2(50);
        filter.Enabled = true;
        Tweens.Stop(slider);
        slider.TweenValue(1, 0.1).RealTime();
        canvasGroup.TweenAlpha(0, 0.1).Delay(0.55).RealTime();
        rect.TweenSize(new(MathF.Max(size.X, size.Y) + 200), 0.5).From(Vector2.Zero).Delay(0.1).Ease(Ease.InSine).RealTime();
        Object.Destroy(0.61, realTime: true);
    }

    protected override void Frame() => Transform.SetAsLastSibling();
}
