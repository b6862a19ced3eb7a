namespace Game;

/// <summary>Base of all enemies: notices, chases, strikes, gives up, dies.</summary>
[NotBuilt]
public partial class Enemy : QVActor
{
}
