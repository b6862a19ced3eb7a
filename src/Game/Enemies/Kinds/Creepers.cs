namespace Game;

public class EnemyCreep : Enemy;

public class EnemyCreeper : Enemy;

public class EnemyCreepster : Enemy;
