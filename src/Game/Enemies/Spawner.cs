namespace Game;

/// <summary>Fills a place of the world with enemies and brings them back.</summary>
[NotBuilt]
public partial class Spawner : Component
{
}
