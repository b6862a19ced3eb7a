namespace Game;

public class EnemyBud : Enemy;

public class EnemyBloom : Enemy;

public class EnemyBlossom : Enemy;
