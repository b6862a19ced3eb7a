namespace Game;

public partial class EnemySkeleton : Enemy;

public partial class EnemySkeletonGiant : Enemy;

public partial class EnemySkeletonMage : Enemy;

public partial class EnemySkeletonWizard : Enemy;
