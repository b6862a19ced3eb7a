using System.Numerics;

namespace Game;

/// <summary>A bar over an actor, filled by time or by its owner. Ask <see cref="UIManager.CreateCastBar"/> for one.</summary>
public partial class GenericCastBar : Component
{
    public Slider castBarFill = null!;
    public Image castBarFillImage = null!;
    public Label castBarText = null!;
    public RectTransform dotCarrier = null!;

    /// <summary>Template of one dot.</summary>
    public Image dotPreset = null!;

    /// <summary>Seconds that are left, beside the bar.</summary>
    public Label clock = null!;
    public SceneObject clockFace = null!;

    [NotAuthored] public Transform? ownerTransform;
    [NotAuthored] public Vector3 offset;

    /// <summary>Follows its owner from now on.</summary>
    [NotAuthored] public bool ready;

    /// <summary>Names the tween that fills this bar.</summary>
    [NotAuthored] public string uid = "";

    /// <summary>Half the room of the hero and of what is called to him, the height of its middle, and how fast a bar makes way.</summary>
    private static readonly Vector2 heroRoom = new(0.5f, 1.9f);

    private const float HeroMiddle = -0.1f, Gliding = 9;

    private double clockEnd;
    private float shift;

    /// <summary>The time is over.</summary>
    public event Action? OnComplete;

    public void FillBar(float duration, string text, Color color1, Color color2, bool fillWithTime = true, bool destroyOnComplete = false)
    {
        Tweens.Stop(castBarFill);
        castBarFill.Value = 0;
        if (fillWithTime)
            castBarFill.TweenValue(1, duration).Ease(Ease.Linear).Id(uid).Link(Object).OnEnd(() =>
            {
                var listeners = OnComplete;
                OnComplete = null;
                listeners?.Invoke();
                if (destroyOnComplete)
                    Object.Destroy();
            });
        castBarText.Text = text;
        Tweens.Stop(castBarFillImage);
        castBarFillImage.Color = color1;
        castBarFillImage.TweenColor(color2, duration / 10).Ease(Ease.InOutSine).Loops(-1, LoopMode.BackAndForth);
    }

    /// <summary>For bars that show something else than time.</summary>
    public void UpdateFill(float fillAmount) => castBarFill.Value = fillAmount;

    /// <summary>Beside a bar that shows something else: how long there is.</summary>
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

    /// <summary>Dims the first dots: charges that are used up.</summary>
    public void FadeOutDots(int dots)
    {
        foreach (var dot in dotCarrier.Children.Where(d => !d.Object.IsBeingDestroyed).Take(dots))
            dot.Get<Image>()!.Alpha = 0.15f;
    }

    /// <summary>A bar is always as high as its words, and at least as wide; a small one is only shorter.</summary>
    public void SetSize(Vector2 size)
    {
        const float usualHeight = 2, margins = 1;
        float words = castBarText.PreferredWidth * castBarText.Transform.LocalScale.X + margins;
        castBarFill.Rect.Size = new(MathF.Max(size.X * usualHeight / size.Y, words), usualHeight);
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
        LeaveHeroFree();
    }

    /// <summary>Whoever fights at a boss's feet has to see where he stands: the bar goes up or down.</summary>
    private void LeaveHeroFree()
    {
        if (GameCamera.World.OrNull()?.Transform is not { } camera || ST.Hero is not { } hero)
            return;
        var way = Transform.Position - hero.Transform.Position - Vector3.UnitY * HeroMiddle;
        float aside = MathF.Abs(Vector3.Dot(way, camera.Right)), above = Vector3.Dot(way, camera.Up);
        var room = castBarFill.Rect.Size * Transform.LocalScale.X / 2 + heroRoom;
        float wanted = aside >= room.X || MathF.Abs(above) >= room.Y ? 0 : above < 0 ? -room.Y - above : room.Y - above;
        shift = float.Lerp(shift, wanted, 1 - MathF.Exp(-Gliding * Time.RealStep));
        Transform.Position += camera.Up * shift;
    }

    protected override void Destroyed()
    {
        OnComplete = null;
        Tweens.StopId(uid);
    }
}
