namespace Game;

/// <summary>Bonuses that an equipped item grants once it has reached a rank.</summary>
internal sealed class RankBonus(QVItem item, ItemRank rank, float amount, params Stat[] stats)
{
    private readonly Dictionary<Stat, float> applied = [];

    public void Enable()
    {
        item.itemData.OnUpdate += Check;
        Check();
    }

    public void Disable()
    {
        item.itemData.OnUpdate -= Check;
        item.owner.stats.RemoveBonuses(applied);
    }

    private void Check()
    {
        if (item.itemRank < rank)
            return;
        foreach (var stat in stats)
            item.owner.stats.SetBonus(stat, amount, applied);
    }
}
