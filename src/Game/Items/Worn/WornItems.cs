namespace Game;

/// <summary>A piece of armour.</summary>
public partial class QVArmor : QVItem
{
    public ArmorData data = null!;

    protected override ItemDefinition? Definition => data;

    public QVHumanoidActor? HumanoidOwner => owner as QVHumanoidActor;
}

/// <summary>A ring or necklace.</summary>
public partial class QVJewelry : QVItem
{
    public JewelryData data = null!;

    protected override ItemDefinition? Definition => data;
}

/// <summary>A trinket. Those that only add stats need no class of their own.</summary>
public partial class QVTrinket : QVItem
{
    public TrinketData data = null!;

    protected override ItemDefinition? Definition => data;
}

/// <summary>A pet: calls its follower and lets it fight.</summary>
[NotBuilt]
public partial class QVPet : QVItem
{
    public PetItemData data = null!;

    protected override ItemDefinition? Definition => data;

    [NotAuthored] public QVFollowerController? controller;

    /// <summary>Attacks against a present target; some perks come with every so-manieth.</summary>
    [NotAuthored] public uint attackCounter;

    [NotBuilt]
    public virtual void Attack(QVActor? followerTarget) => NotBuilt.Report();

    [NotBuilt]
    public float GetDamage()
    {
        NotBuilt.Report();
        return 0;
    }
}

/// <summary>A relic: grows with the bosses its owner kills.</summary>
[NotBuilt]
public partial class QVRelic : QVItem
{
    public RelicData data = null!;

    protected override ItemDefinition? Definition => data;

    [NotBuilt]
    public void GainXp(int xp) => NotBuilt.Report();

    [NotBuilt]
    public bool IsRelicLevelEnabled(int level)
    {
        NotBuilt.Report();
        return false;
    }
}
