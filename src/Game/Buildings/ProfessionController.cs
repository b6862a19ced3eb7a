namespace Game;

/// <summary>Gathering professions.</summary>
[NotBuilt]
public partial class ProfessionController : Component
{
}
