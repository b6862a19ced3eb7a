namespace Game;

/// <summary>Quests: offered, active, completed.</summary>
public partial class QuestManager : Component
{
    protected override void Created() => RootManager.questManager = this;
}
