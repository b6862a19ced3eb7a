namespace Game;

/// <summary>
/// A trinket that increases fire damage over time. At rank Eternal, this damage can also reduce enemies' armor until the owner equips or unequips an item.
/// </summary>
public sealed class InfernalBrand : QVTrinket
{
    /// <summary>Chance of each tick of fire damage to reduce the target's armor, in percent.</summary>
    private const float chance = 7.5f;

    private const int perHitArmorReduce = 1;
    private const float affectedActorsCheckInterval = 0.5f;

    /// <summary>Maximum armor that an enemy can lose.</summary>
    public int armorReduceCap = 15;

    private readonly Dictionary<QVActor, int> affectedActors = [];
    private float lastCheckTime;

    public bool isEternal => itemRank == ItemRank.Eternal;

    protected override void Equipped()
    {
        owner.OnDecayingDamageDone += OnDamageDone;
        if (ownerHumanoid?.inventory is not { } inventory)
            return;
        inventory.OnItemEquipped += ResetAffectedActors;
        inventory.OnItemUnEquipped += ResetAffectedActors;
    }

    protected override void Unequipped() => ResetAffectedActors();

    private void OnDamageDone(DecayingDamageType decayingDamageType, float amount, string key, QVActor target)
    {
        if (decayingDamageType != DecayingDamageType.Fire || !isEternal || !target.Alive() || target.IsDead || !Rng.Percent(chance))
            return;
        int lost = affectedActors.GetValueOrDefault(target);
        if (lost >= armorReduceCap)
            return;
        affectedActors[target] = lost += perHitArmorReduce;
        ST.FloatingTextManager.ShowFloatingText(
            Transform.Position, $"-{lost} Armor", 3, 9, color: Color.Red, type: FloatingTextType.Notification,
            snapTo: target.Transform, ignorePlayerNotification: true);
        target.stats.RemoveStat(Stat.Armor, perHitArmorReduce);
    }

    private void ResetAffectedActors(EquipmentSlot slot, QVInventory.QVItemData item) => ResetAffectedActors();

    private void ResetAffectedActors()
    {
        foreach (var (actor, lost) in affectedActors)
            if (actor.Alive() && !actor.IsDead)
                actor.stats.AddStat(Stat.Armor, lost);
        affectedActors.Clear();
    }

    protected override void Frame()
    {
        if (affectedActors.Count == 0 || Time.Now - lastCheckTime < affectedActorsCheckInterval)
            return;
        lastCheckTime = (float)Time.Now;
        foreach (var actor in affectedActors.Keys)
            if (!actor.Alive() || actor.IsDead)
                affectedActors.Remove(actor);
    }
}
