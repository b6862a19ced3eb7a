namespace Game;

/// <summary>Behaviour of a worn item.</summary>
[NotBuilt]
public partial class QVItem : Component
{
}
