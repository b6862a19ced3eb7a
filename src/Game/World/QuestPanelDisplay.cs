namespace Game;

/// <summary>An entry of the quest tracker.</summary>
[NotBuilt]
public partial class QuestPanelDisplay : Component;
