using System.Text;

namespace Game;

/// <summary>An entry of the quest tracker: a quest, its objectives and its progress. A click turns the quest's arrow on or off.</summary>
public class QuestPanelDisplay : Component
{
    public enum FlashType
    {
        NewQuest = 0,
        Progress = 1,
        Complete = 2,
    }

    private const float TopMargin = 20, Spacing = 10, BottomMargin = 30;
    private static readonly Color completeFill = Color.Green;

    public RectTransform rect = null!;

    /// <summary>Covers the entry and flashes when something changes.</summary>
    public Image flasher = null!;

    /// <summary>Shows whether the quest is tracked. The icon's parent is animated as well.</summary>
    public Image trackIcon = null!;

    public Label title = null!;
    public Label objectives = null!;
    public Button touchListener = null!;
    public Slider progressBar = null!;

    /// <summary>The quest that the entry shows. It never changes.</summary>
    [NotAuthored] public Quest? assignedQuest;

    [NotAuthored] public bool isTracking;

    protected override void Created()
    {
        touchListener.Click.Clear();
        touchListener.Click.Add(OnClick);
    }

    private void OnClick()
    {
        bool wasTracking = isTracking;
        ST.QuestManager.TrackQuestToggle(this, !isTracking);
        if (isTracking == wasTracking)
            return;
        string text = assignedQuest is { } quest && !ST.QuestManager.HasArrowTarget(quest) ? "quest_without_arrow"
            : isTracking ? "quest_arrow_shown"
            : "quest_arrow_hidden";
        int world = assignedQuest?.worldId ?? ST.GameplayManager.GetWorldLevel();
        if (QuestManager.PointToWorld(world))
        {
            text = "quest_elsewhere";
            // Keep the quest's own arrow on. The hero will need it in the other world.
            ST.QuestManager.TrackQuestToggle(this, true);
        }
        ST.UIManager.AddNotification(ST.Text(text, title.Text, ST.GameplayManager.regionController.GetLocalizedWorldName(world)), NotificationType.System);
    }

    /// <summary>Not used by the game.</summary>
    public Label GetObjectiveText() => objectives;

    public void UpdateQuest(Quest quest)
    {
        if (assignedQuest is not null && !ReferenceEquals(assignedQuest, quest))
            return;
        bool isReady = quest.state == QuestState.ReadyToTurn, isMain = quest.type == QuestType.Main;
        var color = isMain ? QuestManager.MAIN_QUEST_COLOR_UI : QuestManager.SIDE_QUEST_COLOR_UI;
        if (assignedQuest is null)
        {
            assignedQuest = quest;
            title.Text = QuestManager.GetQuestName(quest.id);
            title.Color = color;
            Flash(FlashType.NewQuest);
        }
        else
            Flash(isReady ? FlashType.Complete : FlashType.Progress);
        if (isMain)
            rect.SetAsFirstSibling();
        else
            rect.SetAsLastSibling();
        ShowObjectives(quest, isReady, color);
    }

    private void ShowObjectives(Quest quest, bool isReady, Color color)
    {
        var lines = new StringBuilder();
        float progress = 0;
        foreach (var objective in quest.objectives)
        {
            float share = objective.targetAmount <= 0 ? 1 : Math.Clamp(objective.activeAmount / (float)objective.targetAmount, 0, 1);
            progress += share / quest.objectives.Count;
            if (lines.Length > 0)
                lines.Append('\n');
            lines.Append("<color=").Append(share >= 1 ? "green" : "white").Append('>').Append(QuestManager.GetObjectiveText(objective)).Append("</color>");
        }
        if (quest.objectives.Count == 0)
        {
            lines.Append("<color=green>").Append(ST.Text("locate")).Append("</color>");
            progress = 1;
            isReady = true;
        }
        objectives.Text = lines.ToString();
        objectives.Color = isReady ? QuestManager.QUEST_OBJECTIVE_COMPLETED_COLOR_UI : QuestManager.QUEST_OBJECTIVE_INPROGRESS_COLOR_UI;
        progressBar.Value = progress;
        progressBar.Filling!.Color = isReady ? completeFill : color;
    }

    public void Flash(FlashType kind)
    {
        var (color, seconds) = kind switch
        {
            FlashType.NewQuest => (new Color(1, 235 / 255f, 4 / 255f), 1f),
            FlashType.Complete => (Color.Green, 1f),
            _ => (Color.White.WithAlpha(0.25f), 0.25f),
        };
        Tweens.Stop(flasher);
        flasher.Color = color;
        flasher.TweenAlpha(0, seconds);
    }

    public void EnableTrack(bool enable)
    {
        isTracking = enable;
        var toggle = trackIcon.Transform.Parent!;
        toggle.Object.Active = true;
        Flash(enable ? FlashType.NewQuest : FlashType.Progress);
        Tweens.Stop(trackIcon.Transform);
        Tweens.Stop(toggle);
        trackIcon.Transform.TweenScale(enable ? 1.15f : 0.5f, 0.75).Ease(Ease.OutBack);
        toggle.TweenScale(enable ? 1 : 0.5f, 0.5).Ease(Ease.OutBack);
    }

    protected override void Frame()
    {
        const float tolerance = 0.01f;
        float ofTitle = title.PreferredHeight, ofObjectives = objectives.PreferredHeight;
        float place = -TopMargin - ofTitle - Spacing, height = ofTitle + TopMargin + Spacing + ofObjectives + BottomMargin;
        if (Math.Abs(objectives.Rect.AnchoredPosition.Y - place) > tolerance)
            objectives.Rect.AnchoredPosition = objectives.Rect.AnchoredPosition with { Y = place };
        if (Math.Abs(rect.Height - height) <= tolerance)
            return;
        rect.Size = rect.Size with { Y = height };
        ST.UIManager.questPanel.LayoutNow();
    }
}
