namespace Game;

/// <summary>Base of all enemies: notices, chases, strikes, gives up, dies.</summary>
[NotBuilt]
public partial class Enemy : QVActor
{
    public EnemyType type;
    public EnemyGenericType genericType;

    /// <summary>The only enemies that a hero with a trial item may strike.</summary>
    public bool isTestDummy;

    /// <summary>Radius of the body; widens targeting ranges.</summary>
    public float hitboxRadius = 1;

    public PathAgent? pathfinder;

    protected override void Created()
    {
        _team = CharacterTeam.Enemy;
        base.Created();
    }

    [NotBuilt]
    public void StopMoving() => NotBuilt.Report();
}
