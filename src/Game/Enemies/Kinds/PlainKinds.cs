namespace Game;

// Enemies that fight with nothing but the attacks of their templates. Each has a class, so that it can learn something of its own.

public partial class EnemyBud : Enemy;

public partial class EnemyBloom : Enemy;

public partial class EnemyBlossom : Enemy;

public partial class EnemyDragonInferno : Enemy;

public partial class EnemyMiniBossDragonInferno : Enemy;

public partial class EnemyPracticeDummy : Enemy;

public partial class EnemyTargetDummy : Enemy;

public partial class EnemyTrainingDummy : Enemy;

public partial class EnemySnakelet : Enemy;

public partial class EnemySnake : Enemy;

public partial class EnemyWolf : Enemy;

public partial class EnemyWerewolf : Enemy;

public partial class EnemyGolemEarth : Enemy;

public partial class EnemyGolemFire : Enemy;

public partial class EnemyGolemIce : Enemy;

public partial class EnemySkeleton : Enemy;

public partial class EnemySkeletonGiant : Enemy;

public partial class EnemySkeletonMage : Enemy;

public partial class EnemySkeletonWizard : Enemy;

public partial class EnemyCacti : Enemy;

public partial class EnemyCactus : Enemy;

public partial class EnemyCactoss : Enemy;

public partial class EnemyGazy : Enemy;

public partial class EnemyCreep : Enemy;

public partial class EnemyCreeper : Enemy;

public partial class EnemyCreepster : Enemy;

public partial class EnemyStump : Enemy;

public partial class EnemyWormling : Enemy;

public partial class EnemyEarthworm : Enemy;

public partial class EnemySpiderling : Enemy;

public partial class EnemySoul : Enemy;

public partial class EnemyImpy : Enemy;

public partial class EnemyDemon : Enemy;

public partial class EnemyHorrling : Enemy;

public partial class EnemyHorror : Enemy;

public partial class EnemySpook : Enemy;

public partial class EnemyGhost : Enemy;

/// <summary>The starting point for a new kind.</summary>
public partial class EnemyTemplate : Enemy;
