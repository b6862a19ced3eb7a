namespace Game;

public partial class EnemyBud : Enemy;

public partial class EnemyBloom : Enemy;

public partial class EnemyBlossom : Enemy;
