namespace Game;

public partial class UIManager
{
    private const string QuestPanelState = "questPanelState";

    /// <summary>Template of an entry.</summary>
    public QuestPanelDisplay? questDisplay;
    public RectTransform questPanel = null!;
    public CanvasGroup? questPanelCg;
    public VerticalGroup questPanelLayout = null!;
    public Button questPanelToggle = null!;
    public Label questPanelTitle = null!;
    public Image questPanelToggleArrow = null!;

    public void HandleQuestPanel() => ST.QuestManager.OrNull()?.HandlePanel();

    /// <summary>Expands or collapses the quest tracker. The state is stored on this device.</summary>
    public void ShowQuestPanel(bool show, bool instant = false)
    {
        float x = show ? 0 : 120, inset = show ? 35 : 126, alpha = show ? 1 : 0;
        if (instant)
        {
            questPanel.AnchoredPosition = questPanel.AnchoredPosition with { X = x };
            SetInset(inset);
            questPanelTitle.Alpha = alpha;
        }
        else
        {
            ST.AudioManager.PlaySound("ClickSound", isForced: true);
            var ease = show ? Ease.OutBack : Ease.InBack;
            Tweens.Stop(questPanel);
            Tweens.Stop(questPanelLayout);
            Tweens.Stop(questPanelTitle);
            questPanelTitle.TweenAlpha(alpha, 0.5);
            questPanel.TweenAnchoredX(x, 0.5).Ease(ease);
            Tweens.To(questPanelLayout, () => questPanelLayout.Padding.X, SetInset, inset, 0.5).Ease(ease);
        }
        var arrow = questPanelToggleArrow.Rect;
        arrow.LocalEulerAngles = new(0, 0, show ? 0 : 180);
        arrow.AnchoredPosition = arrow.AnchoredPosition with { X = show ? 3 : -3 };
        questPanelToggle.Click.Clear();
        questPanelToggle.Click.Add(() => ShowQuestPanel(!show));
        Preferences.SetInt(QuestPanelState, show ? 1 : 0);
    }

    /// <summary>Returns the height of the quest tracker in units, or 0 if it is hidden.</summary>
    public float GetQuestPanelHeight() => questPanel.Object.ActiveInHierarchy ? questPanel.Height * questPanel.Parent!.LocalScale.Y : 0;

    /// <summary>Hides the quest tracker immediately. It appears again in play mode.</summary>
    public void HideQuestPanel()
    {
        if ((questPanelCg ??= questPanel.Get<CanvasGroup>()) is { } group)
        {
            group.Alpha = 0;
            group.BlocksTouches = false;
        }
    }

    private void SetInset(float left)
    {
        questPanelLayout.Padding = questPanelLayout.Padding with { X = left };
        questPanel.LayoutNow();
    }

    private void FadeQuestPanel(float alpha)
    {
        if ((questPanelCg ??= questPanel.Get<CanvasGroup>()) is not { } group)
            return;
        Tweens.Stop(group);
        group.TweenAlpha(alpha, 0.25);
        group.BlocksTouches = alpha > 0;
    }
}
