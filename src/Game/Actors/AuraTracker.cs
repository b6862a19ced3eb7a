namespace Game;

/// <summary>Panel of buffs and cooldowns.</summary>
[NotBuilt]
public partial class AuraTracker : Component
{
}
