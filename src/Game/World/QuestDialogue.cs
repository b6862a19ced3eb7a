namespace Game;

/// <summary>What somebody with a quest says.</summary>
[NotBuilt]
public partial class QuestDialogue : Component
{
    [NotBuilt]
    public void SetUp(int questId) => NotBuilt.Report();
}
