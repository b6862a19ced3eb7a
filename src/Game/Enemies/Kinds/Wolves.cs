namespace Game;

public partial class EnemyWolf : Enemy;

public partial class EnemyWerewolf : Enemy;
