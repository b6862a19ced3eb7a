namespace Game;

public class EnemySkeleton : Enemy;

public class EnemySkeletonGiant : Enemy;

public class EnemySkeletonMage : Enemy;

public class EnemySkeletonWizard : Enemy;
