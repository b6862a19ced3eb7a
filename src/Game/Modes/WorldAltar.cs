namespace Game;

/// <summary>An altar that calls waves of enemies.</summary>
[NotBuilt]
public partial class WorldAltar : Component
{
}
