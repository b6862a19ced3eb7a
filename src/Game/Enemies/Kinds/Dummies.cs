namespace Game;

public partial class EnemyPracticeDummy : Enemy;

public partial class EnemyTargetDummy : Enemy;

public partial class EnemyTrainingDummy : Enemy;

/// <summary>Starting point for new kinds of enemies.</summary>
public partial class EnemyTemplate : Enemy;
