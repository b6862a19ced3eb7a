namespace Game;

public partial class EnemyCreep : Enemy;

public partial class EnemyCreeper : Enemy;

public partial class EnemyCreepster : Enemy;
