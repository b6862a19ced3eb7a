namespace Game;

public class EnemyGolemEarth : Enemy;

public class EnemyGolemFire : Enemy;

public class EnemyGolemIce : Enemy;
