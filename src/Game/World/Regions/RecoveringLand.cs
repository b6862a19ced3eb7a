namespace Game;

/// <summary>Permanently changes the colors and the light of a region when a quest is completed.</summary>
public sealed class RecoveringLand : Component
{
    public int questId;
    public Land from = Land.Parse(Land.Usual);
    public Land to = Land.Parse(Land.Usual);

    protected override void FirstFrame()
    {
        if (ST.QuestManager.IsQuestCompleted(questId))
            Recover();
        else
            ST.QuestManager.OnQuestComplete += OnQuestComplete;
    }

    private void OnQuestComplete(Quest quest)
    {
        if (quest.id == questId)
            Recover();
    }

    private void Recover() => Scene.FindFirst<Terrain>()?.Repaint(from, to);
}
