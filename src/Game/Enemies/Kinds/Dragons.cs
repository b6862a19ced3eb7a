namespace Game;

public partial class EnemyDragonInferno : Enemy;

public partial class EnemyMiniBossDragonInferno : Enemy;
