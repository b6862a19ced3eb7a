using System.Numerics;

namespace Game;

/// <summary>A bar above an actor. It fills with time, or its owner sets the fill. Create it with <see cref="UIManager.CreateCastBar"/>.</summary>
public class GenericCastBar : Component
{
    public Slider castBarFill = null!;
    public Image castBarFillImage = null!;
    public Label castBarText = null!;
    public RectTransform dotCarrier = null!;

    /// <summary>Template of a dot.</summary>
    public Image dotPreset = null!;

    /// <summary>Shows the remaining seconds next to the bar.</summary>
    public Label clock = null!;
    public SceneObject clockFace = null!;

    [NotAuthored] public Transform? ownerTransform;
    [NotAuthored] public Vector3 offset;

    /// <summary>Whether the bar has been set up and follows its owner.</summary>
    [NotAuthored] public bool ready;

    /// <summary>Identifies the tween that fills the bar.</summary>
    [NotAuthored] public string uid = "";

    /// <summary>Half the width and height of the area around the hero that bars must not cover. It includes the texts above him.</summary>
    private static readonly Vector2 heroArea = new(0.5f, 1.9f);

    /// <summary>
    /// <c>HeroAreaY</c>: height of the center of <see cref="heroArea"/>, relative to the hero's position. <c>ShiftRate</c>: how quickly bars move out
    /// of this area.
    /// </summary>
    private const float HeroAreaY = -0.1f, ShiftRate = 9;

    private double clockEnd;
    private float shift;

    /// <summary>Raised when time is up.</summary>
    public Event OnComplete = new();

    public void FillBar(float duration, string text, Color color1, Color color2, bool fillWithTime = true, bool destroyOnComplete = false)
    {
        Tweens.Stop(castBarFill);
        castBarFill.Value = 0;
        if (fillWithTime)
            castBarFill.TweenValue(1, duration).Ease(Ease.Linear).Id(uid).Link(Object).OnEnd(() =>
            {
                var listeners = OnComplete;
                OnComplete = new();
                listeners.Raise();
                if (destroyOnComplete)
                    Object.Destroy();
            });
        castBarText.Text = text;
        Tweens.Stop(castBarFillImage);
        castBarFillImage.Color = color1;
        castBarFillImage.TweenColor(color2, duration / 10).Ease(Ease.InOutSine).Loops(-1, LoopMode.BackAndForth);
    }

    /// <summary>Sets the fill of a bar that doesn't fill with time.</summary>
    public void UpdateFill(float fillAmount) => castBarFill.Value = fillAmount;

    /// <summary>Shows the remaining seconds next to a bar whose fill means something else.</summary>
    public void CountDown(float seconds)
    {
        clockEnd = Time.Now + seconds;
        clockFace.Active = true;
        ShowTime();
    }

    private void ShowTime() => clock.Text = Math.Max(0, (int)Math.Ceiling(clockEnd - Time.Now)).ToString();

    public void SetDots(int dots, string iconKey = "")
    {
        dotCarrier.DestroyAllChildren();
        for (int i = 0; i < dots; i++)
        {
            var dot = dotPreset.Instantiate(dotCarrier);
            if (!string.IsNullOrEmpty(iconKey))
                ST.UIManager.SetSpriteAsync(dot, iconKey);
            dot.Object.Active = true;
        }
    }

    /// <summary>Dims the first dots, for example to show that charges have been used.</summary>
    public void FadeOutDots(int dots)
    {
        foreach (var dot in dotCarrier.Children.Where(d => !d.Object.IsBeingDestroyed).Take(dots))
            dot.Get<Image>()!.Alpha = 0.15f;
    }

    /// <summary>Sets the proportions of the bar. Its height is always the same, and it is at least as wide as its text.</summary>
    public void SetSize(Vector2 size)
    {
        const float height = 2, margins = 1;
        float textWidth = castBarText.PreferredWidth * castBarText.Transform.LocalScale.X + margins;
        castBarFill.Rect.Size = new(MathF.Max(size.X * height / size.Y, textWidth), height);
    }

    public void SetPos()
    {
        if (ownerTransform.Alive())
            Transform.Position = ownerTransform.Position + offset;
    }

    protected override void Created() => uid = Guid.NewGuid().ToString();

    protected override void Frame()
    {
        if (!ready)
            return;
        if (clockFace.Active)
            ShowTime();
        if (!ownerTransform.Alive())
        {
            Object.Destroy();
            return;
        }
        SetPos();
        AvoidHero();
    }

    /// <summary>Moves the bar up or down if it would cover the hero, for example while he stands close to a boss.</summary>
    private void AvoidHero()
    {
        if (GameCamera.World.OrNull()?.Transform is not { } camera || ST.Hero is not { } hero)
            return;
        var fromHero = Transform.Position - hero.Transform.Position - Vector3.UnitY * HeroAreaY;
        float horizontal = MathF.Abs(Vector3.Dot(fromHero, camera.Right)), vertical = Vector3.Dot(fromHero, camera.Up);
        var space = castBarFill.Rect.Size * Transform.LocalScale.X / 2 + heroArea;
        float targetShift = horizontal >= space.X || MathF.Abs(vertical) >= space.Y ? 0 : vertical < 0 ? -space.Y - vertical : space.Y - vertical;
        shift = float.Lerp(shift, targetShift, 1 - MathF.Exp(-ShiftRate * Time.RealStep));
        Transform.Position += camera.Up * shift;
    }

    protected override void Destroyed()
    {
        OnComplete.Clear();
        Tweens.StopId(uid);
    }
}
