using System.Numerics;

namespace Game;

/// <summary>The tooltip of the selected node. Shows its bonus and the price of the next point, and lets the player change its level.</summary>
public class NodeTooltipView : Component
{
    private static readonly Vector2 offset = new(0, 250);
    private static readonly Color EmptyText = new(0.65f, 0.65f, 0.65f);

    /// <summary>Visual effect on the selected node.</summary>
    public SceneObject selectedNodeVfx = null!;
    public Image glow = null!;
    public Image bg = null!;
    public RectTransform panel = null!;
    public CanvasGroup canvasGroup = null!;
    public Label titleText = null!;
    public Label descText = null!;
    public Label costText = null!;
    public Label heroPointText = null!;
    public UpDownInput upDownInput = null!;

    /// <summary>Shown while the node is locked.</summary>
    public Label closedText = null!;

    // Visual effects for major nodes, for an added point, and for a removed point.
    public UiSparks? vfx, levelUpVfx, levelDownVfx;

    /// <summary>Area around the tooltip. A click on it closes the tooltip.</summary>
    public Button backdropButton = null!;

    private PanZoomViewport? viewport;
    private Vector2 contentPoint;
    private Color descriptionColor;
    private Tween pulse;

    public Event<float> OnValueChanged = new();

    public Event OnClosed = new();

    public bool IsVisible { get; private set; }

    public int NodeIndex { get; private set; } = -1;

    internal static string WithoutGreen(string text) => text.Replace("<color=green>", "").Replace("</color>", "");

    protected override void Created()
    {
        descriptionColor = descText.Color;
        canvasGroup.Alpha = 0;
        backdropButton.Object.Active = selectedNodeVfx.Active = false;
        backdropButton.Click.Add(Hide);
        upDownInput.OnValueChanged += value => OnValueChanged.Raise(value);
        Object.Active = false;
    }

    public void Show(
        PanZoomViewport panZoom, int nodeIndex, Vector2 contentPoint, SkillTreeNodeType nodeType,
        SkillTreeNodeTier tier, string title, string desc, string cost,
        string hero, int min, int max, int current)
    {
        viewport = panZoom;
        NodeIndex = nodeIndex;
        this.contentPoint = contentPoint;
        titleText.Text = title;
        Fill(min, max, current, cost, desc, hero);
        panZoom.OnViewChanged += UpdatePosition;
        UpdatePosition();
        var color = SkillTreeNodePresets.GetSkillNodeColor(nodeType);
        glow.Color = color.WithAlpha(0.5f);
        bg.Color = color.Brightness(0.5f);
        vfx?.Object.Active = tier == SkillTreeNodeTier.Major;
        vfx?.Color = color.Saturation(1.25f).WithAlpha(0.8f);
        Tweens.Stop(canvasGroup);
        Tweens.Stop(panel);
        Object.Active = IsVisible = true;
        Transform.SetAsLastSibling();
        selectedNodeVfx.Active = backdropButton.Object.Active = true;
        ST.UIManager.powerNoticeBelow = (RectTransform)selectedNodeVfx.Transform;
        canvasGroup.TweenAlpha(1, 0.2).From(0);
        panel.TweenScale(1, 0.2).From(new Vector3(0.95f)).Ease(Ease.OutBack);
    }

    public void UpdateValues(int min, int max, int current, string cost, string desc, string hero) => Fill(min, max, current, cost, desc, hero);

    public void SetUpgradeButtonVisible(bool visible) => upDownInput.upButton?.Object.Active = visible;

    public void Hide()
    {
        if (!IsVisible)
            return;
        IsVisible = false;
        viewport!.OnViewChanged -= UpdatePosition;
        Tweens.Stop(canvasGroup);
        Tweens.Stop(panel);
        panel.TweenScale(0.97f, 0.12);
        canvasGroup.TweenAlpha(0, 0.12).OnEnd(() =>
        {
            backdropButton.Object.Active = selectedNodeVfx.Active = Object.Active = false;
            OnClosed.Raise();
        });
    }

    public void Pulse(bool up)
    {
        if (!IsVisible)
            return;
        pulse.Stop();
        if ((up ? levelUpVfx : levelDownVfx) is { } burst)
        {
            ((RectTransform)burst.Transform).AnchoredPosition = viewport!.ContentToViewportPoint(contentPoint);
            burst.Object.Active = false;
            burst.Object.Active = true;
        }
        pulse = panel.TweenScale(up ? 1.075f : 0.94f, 0.07).OnEnd(() => pulse = panel.TweenScale(1, 0.16).Ease(Ease.OutBack));
    }

    private void Fill(int min, int max, int current, string cost, string desc, string hero)
    {
        costText.Text = cost;
        heroPointText.Text = hero;
        descText.Text = current == 0 ? WithoutGreen(desc) : desc;
        descText.Color = current == 0 ? EmptyText : descriptionColor;
        upDownInput.Setup(1, min, max, current, includeMaxOnText: true);
        closedText.Object.Active = max == 0;
    }

    /// <summary>Positions the tooltip above its node, or below if there isn't enough space. At the left and right edges, the tooltip moves inward.</summary>
    private void UpdatePosition()
    {
        var point = viewport!.ContentToViewportPoint(contentPoint);
        var (view, half) = (viewport.Viewport.Area, panel.Size / 2);
        // Space above the node when the tree has been dragged down as far as possible.
        float spaceAbove = (viewport.ContentBounds.Max.Y + viewport.BoundsPadding.Y - contentPoint.Y) * viewport.Zoom;
        float shiftX = MathF.Max(0, view.Min.X + half.X - point.X) + MathF.Min(0, view.Max.X - half.X - point.X);
        panel.AnchoredPosition = point + (spaceAbove < offset.Y + half.Y ? -offset : offset) + Vector2.UnitX * Math.Clamp(shiftX, -half.X, half.X);
        ((RectTransform)selectedNodeVfx.Transform).AnchoredPosition = point;
    }
}
