namespace Game;

public partial class EnemyDemon : Enemy;

public partial class EnemyHorrling : Enemy;

public partial class EnemyHorror : Enemy;
