namespace Game;

public partial class EnemyPracticeDummy : Enemy;

public partial class EnemyTargetDummy : Enemy;

public partial class EnemyTrainingDummy : Enemy;

/// <summary>The starting point for a new kind.</summary>
public partial class EnemyTemplate : Enemy;
