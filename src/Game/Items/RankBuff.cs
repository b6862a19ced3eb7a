namespace Game;

/// <summary>Bonuses that an equipped item grants once it has reached a rank.</summary>
internal sealed class RankBuff(QVItem item, ItemRank rank, float amount, params Stat[] stats)
{
    private bool isOn;

    public void Enable()
    {
        item.itemData.OnUpdate += Check;
        Check();
    }

    public void Disable()
    {
        item.itemData.OnUpdate -= Check;
        if (!isOn)
            return;
        isOn = false;
        foreach (var stat in stats)
            item.owner.stats.RemoveStat(stat, amount);
    }

    private void Check()
    {
        if (isOn || item.itemRank < rank)
            return;
        isOn = true;
        foreach (var stat in stats)
            item.owner.stats.AddStat(stat, amount);
    }
}
