namespace Game;

public class EnemyWolf : Enemy;

public class EnemyWerewolf : Enemy;
