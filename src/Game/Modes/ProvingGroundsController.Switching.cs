namespace Game;

public partial class ProvingGroundsController
{
    // What the game flow calls on the way into the grounds and out of them.

    [NotBuilt]
    public List<EnemyType> GetEnemyTypes()
    {
        NotBuilt.Report();
        return [];
    }

    [NotBuilt]
    public void ShowStartUi() => NotBuilt.Report();

    [NotBuilt]
    public void EndProvingGrounds() => NotBuilt.Report();
}
