namespace Game;

public class EnemyDemon : Enemy;

public class EnemyHorrling : Enemy;

public class EnemyHorror : Enemy;
