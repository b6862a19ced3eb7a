namespace Game;

/// <summary>A short blocking pause.</summary>
[NotBuilt]
public partial class ROCController : Component
{
}
