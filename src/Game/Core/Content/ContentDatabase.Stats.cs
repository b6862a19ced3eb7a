namespace Game;

public partial class ContentDatabase
{
    private readonly StatData _statList = Data.Single<StatData>();

    public StatConfig GetStatData(Stat stat) => _statList.StatConfigs[stat];
}
