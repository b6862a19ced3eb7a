namespace Game;

/// <summary>Named cooldowns that outlive the program.</summary>
[NotBuilt]
public partial class CooldownController : Component
{
}
