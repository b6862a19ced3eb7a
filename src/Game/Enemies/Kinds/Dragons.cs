namespace Game;

public class EnemyDragonInferno : Enemy;

public class EnemyMiniBossDragonInferno : Enemy;
