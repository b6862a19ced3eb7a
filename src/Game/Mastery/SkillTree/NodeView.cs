using System.Numerics;

namespace Game;

/// <summary>Shows a node of the skill tree. <see cref="SkillTreeView"/> reuses it for another node when this one is out of view.</summary>
public class NodeView : Component, IClickHandler
{
    private const float MaxClickMovement = 10, EmptyBrightness = 0.7f, EmptyAlpha = 0.85f;
    private static readonly Color FullText = new(0.5f, 1, 0.5f);

    public Image background = null!;
    public Image icon = null!;
    public Label currentStatusText = null!;

    /// <summary>Hides the lines behind the level text.</summary>
    public Image statusGround = null!;

    private Color? nodeColor;
    private Tween pulse;
    private Label? spentDisplayer;
    private bool isInviting;

    public Event<NodeView> OnClicked = new();

    public int NodeIndex { get; private set; }

    public int CurrentLevel { get; private set; }

    public int MaxPoints { get; private set; }

    public void Bind(int nodeIndex, Vector2 contentPosition, Vector2 size, SkillTreeNodePreset preset, int currentLevel)
    {
        (NodeIndex, MaxPoints) = (nodeIndex, preset.maxPoints);
        nodeColor = SkillTreeNodePresets.GetSkillNodeColor(preset.nodeType);
        var rect = (RectTransform)Transform;
        rect.AnchoredPosition = contentPosition;
        rect.Size = size;
        icon.Sprite = preset.icon;
        HideSpentDisplay();
        SetLevel(currentLevel);
    }

    public void SetLevel(int level)
    {
        CurrentLevel = level;
        currentStatusText.Object.Active = statusGround.Object.Active = level > 0;
        currentStatusText.Text = $"{level} / {MaxPoints}";
        currentStatusText.Color = level >= MaxPoints ? FullText : Color.White;
        if (nodeColor is { } color)
            background.Color = level > 0 ? color : color.Brightness(EmptyBrightness).WithAlpha(EmptyAlpha);
    }

    public void Pulse(bool up)
    {
        pulse.Stop();
        Transform.LocalScale = Vector3.One;
        pulse = Transform.TweenScale(up ? 1.1f : 0.9f, 0.07).OnEnd(() => pulse = Transform.TweenScale(1, 0.16).Ease(Ease.OutBack));
    }

    /// <summary>Shows below the node how many soul gems the whole tree has cost. If none, the node pulses. Only used for the first node.</summary>
    public void SetSpentDisplay(long spent)
    {
        if (spentDisplayer is null)
        {
            spentDisplayer = currentStatusText.Instantiate(currentStatusText.Transform.Parent);
            spentDisplayer.Object.Active = true;
            spentDisplayer.Color = Color.White;
            spentDisplayer.TakesTouches = false;
            spentDisplayer.FontSize *= 1.1f;
            spentDisplayer.Rect.ExtraSize += new Vector2(300, 100);
            spentDisplayer.Rect.AnchoredPosition -= new Vector2(0, 58);
        }
        spentDisplayer.Text = ST.Text("total_soulgem_spent", $"<sprite name=\"soulGem\"> {spent:N0}");
        SetInviting(spent == 0);
    }

    /// <summary>Starts or stops a continuous pulse. It shows new players where to start.</summary>
    private void SetInviting(bool isOn)
    {
        if (isInviting == isOn)
            return;
        isInviting = isOn;
        pulse.Stop();
        Transform.LocalScale = Vector3.One;
        if (!isOn)
            return;
        background.Color = nodeColor ?? background.Color;
        pulse = Transform.TweenScale(1.4f, 0.6).Ease(Ease.InOutSine).Loops(-1, LoopMode.BackAndForth).RealTime();
    }

    public void HideSpentDisplay()
    {
        spentDisplayer?.Object.Destroy();
        spentDisplayer = null;
        SetInviting(false);
    }

    bool IClickHandler.IsToggle => true;

    void IClickHandler.Clicked(PointerEvent touch)
    {
        if (Vector2.Distance(touch.Position, touch.PressPosition) <= MaxClickMovement)
            OnClicked.Raise(this);
    }
}
