namespace Game;

/// <summary>Runs of the Eternal Rift.</summary>
[NotBuilt]
public partial class EternalRiftController : Component
{
}
