namespace Game;

/// <summary>Base of all bosses: engagement, rotations, berserk, stagger, rewards.</summary>
[NotBuilt]
public partial class EnemyBoss : Enemy
{
}
