namespace Game;

// The quest tracker on the screen.
public partial class QuestManager
{
    /// <summary>Number of children of the panel that aren't quests: its title and its handle.</summary>
    private const int FixedChildren = 2;

    /// <summary>
    /// Returns whether the tutorial about tracking uses this quest. This is only true for the first quest, during the first session or until the tutorial is
    /// completed.
    /// </summary>
    private static bool IsTaught(Quest quest) =>
        quest.id == 0 && (Save.GetSessionCount() == 0 || ST.TutorialManager.OrNull()?.IsTutorialCompleted("OnBoardingQuestTutorial") == false);

    public void AddQuestToPanel(Quest quest)
    {
        if (ST.UIManager.questDisplay?.Instantiate(ST.UIManager.questPanel) is not { } entry)
            return;
        entry.UpdateQuest(quest);
        if (!IsTaught(quest))
            TrackQuestToggle(entry, true);
    }

    public QuestPanelDisplay? GetPanelQuestDisplay(Quest quest)
    {
        if (ST.UIManager.OrNull()?.questPanel is { } panel)
            foreach (var child in panel.Children)
                if (child.Object.Get<QuestPanelDisplay>() is { } entry && ReferenceEquals(entry.assignedQuest, quest))
                    return entry;
        return null;
    }

    public void UpdatePanelQuestDisplayFor(Quest quest) => GetPanelQuestDisplay(quest)?.UpdateQuest(quest);

    public void TrackQuestToggle(QuestPanelDisplay display, bool enable)
    {
        if (display.assignedQuest is not { } quest || IsTaught(quest) && (!enable || display.isTracking))
            return;
        display.EnableTrack(enable);
        ReturnArrowOf(quest);
        if (!enable)
            return;
        AddArrowFor(quest);
        OnQuestTrackToggle.Raise(quest);
    }

    /// <summary>Shows or hides the tracker and positions its handle. Called every frame.</summary>
    public void HandlePanel()
    {
        var ui = ST.UIManager;
        var hub = ST.GameplayManager;
        bool isShown = hub.Alive() && hub.gameMode == GameMode.OpenWorld && !hub.IsInBossFight() && ui.questPanel.Children.Count > FixedChildren;
        if (ui.questPanel.Object.Active != isShown)
            ui.questPanel.Object.Active = isShown;
        if (!isShown)
            return;
        var handle = ui.questPanelToggle.Rect;
        float place = -45 - ui.questPanelTitle.PreferredWidth;
        if (handle.AnchoredPosition.X != place)
            handle.AnchoredPosition = handle.AnchoredPosition with { X = place };
    }
}
