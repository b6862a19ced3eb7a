using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// A wolf that belongs to the bow mastery. At higher ranks, it turns the beasts of the owner's talents into wolves, burns nearby enemies, and
/// increases the owner's damage with its howl, all while he uses a bow.
/// </summary>
public sealed class Alpha : QVPet
{
    private const float Radius = 6, FireRadius = 5;

    public SceneObject? howlVfxPrefab;
    public SceneObject? howlVfxBuffPrefab;

    [NotAuthored] public bool howlBuffActive;

    private Routine? fire;
    private bool isLeadingPack;

    public float packDamageIncrease => PerkValue(ItemRank.Epic, 0);
    public float divineSummonChance => PerkValue(ItemRank.Divine, 0);
    public float divineSummonDuration => PerkValue(ItemRank.Divine, 1);

    /// <summary>Damage of the wolf's fire, as a percentage of its normal damage.</summary>
    public float celestialBurnDamage => PerkValue(ItemRank.Celestial, 0);

    public float celestialBurnInterval => PerkValue(ItemRank.Celestial, 1);
    public float eternalAttackCount => PerkValue(ItemRank.Eternal, 0);

    /// <summary>Damage bonus that the owner gets from a howl for each of his followers, in percent.</summary>
    public float eternalDamageBuff => PerkValue(ItemRank.Eternal, 1);

    public float eternalDamageBuffDuration => PerkValue(ItemRank.Eternal, 2);

    private static bool IsBowActive => ST.MasteryManager.activeMasteryCache == WeaponMasteryType.Bow;

    protected override void Equipped()
    {
        base.Equipped();
        // Dismiss the beasts that talents have summoned. They return when the talents are applied again, and then get the wolf's bonuses.
        if (IsBowActive)
            ST.MasteryManager.ForceRebuildTalents();
        isLeadingPack = itemRank >= ItemRank.Epic;
        ST.MasteryManager.OnMasteryChange += UpdateFire;
    }

    protected override void ItemChanged()
    {
        UpdateTalentBeasts();
        UpdateFire();
    }

    protected override void Unequipped()
    {
        base.Unequipped();
        ST.MasteryManager.ForceRebuildTalents();
    }

    /// <summary>Summons the beasts of talents again if the wolf has reached rank Epic while it was equipped. Otherwise they wouldn't get its bonuses.</summary>
    private void UpdateTalentBeasts()
    {
        if (isLeadingPack == itemRank >= ItemRank.Epic)
            return;
        isLeadingPack = !isLeadingPack;
        if (!IsBowActive)
            return;
        ST.MasteryManager.ForceRebuildTalents();
        ST.MasteryManager.ScheduleTalentUpdate();
    }

    /// <summary>Turns the wolf's fire on or off. At rank Celestial and above, the wolf burns while its owner uses a bow.</summary>
    private void UpdateFire()
    {
        bool burns = IsBowActive && itemRank >= ItemRank.Celestial;
        if (burns == (fire is not null) || petInstance is not { } wolf)
            return;
        wolf.Get<AlphaReferences>()?.ShowFire(burns);
        fire?.Stop();
        fire = burns ? Run(BurnRoutine()) : null;
    }

    private IEnumerator BurnRoutine()
    {
        while (true)
        {
            yield return Wait.Seconds(celestialBurnInterval);
            // Don't stop when the owner dies. He deals no damage until he is revived, and then the fire must continue.
            if (!owner.Alive() || petInstance is null)
                yield break;
            HitArea(Body.Position, FireRadius, ST.Percent(GetDamage(), celestialBurnDamage), SourceOf("Alpha Fire Aura"));
        }
    }

    protected override void AttackTarget(QVActor target)
    {
        ShowMuzzleVfx(Body.Position + Vector3.UnitY * 0.1f, 2);
        HitArea(Body.Position, Radius, GetDamage());
        if (itemRank == ItemRank.Eternal && IsBowActive && !howlBuffActive && attackCounter % eternalAttackCount == 0)
            Howl();
    }

    private void Howl()
    {
        howlBuffActive = true;
        float seconds = eternalDamageBuffDuration, amount = eternalDamageBuff * controller!.GetCompanionCount();
        owner.stats.AddTemporaryBonus(Stat.AllDamage, amount, seconds, () => howlBuffActive = false);
        PlaySound("AlphaHowl");
        ShowBuff(amount, seconds, $"<color=green>+{amount}%</color>");
        if (howlVfxPrefab is { } howl)
            ST.GameplayManager.SpawnVfx(howl, Body.Position, Quaternion.Identity, 5, Body);
        if (howlVfxBuffPrefab is { } buff)
            ST.GameplayManager.SpawnVfx(buff, owner.Transform.Position, Quaternion.Identity, 3, owner.Transform);
    }
}

/// <summary>The parts of the wolf's model that <see cref="Alpha"/> uses.</summary>
public sealed class AlphaReferences : Component
{
    private static readonly Color rimColor = new(1, 0.5f, 0.15f);

    /// <summary>Shown while the wolf burns.</summary>
    public ParticleSystem fireVfx = null!;

    public SkinnedRenderer rendererComp = null!;

    public void ShowFire(bool isOn)
    {
        fireVfx.Object.Active = isOn;
        if (isOn)
            fireVfx.Play();
        rendererComp.EdgeLight = isOn ? rimColor : Color.Transparent;
    }
}
