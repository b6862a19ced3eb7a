namespace Game;

public partial class EnemyGolemEarth : Enemy;

public partial class EnemyGolemFire : Enemy;

public partial class EnemyGolemIce : Enemy;
