namespace Game;

public class EnemyPracticeDummy : Enemy;

public class EnemyTargetDummy : Enemy;

public class EnemyTrainingDummy : Enemy;

/// <summary>Starting point for new kinds of enemies.</summary>
public class EnemyTemplate : Enemy;
