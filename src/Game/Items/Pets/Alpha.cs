using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>The bow's wolf. With a bow in his owner's hand he leads the talents' beasts, burns, and howls for the whole pack.</summary>
public sealed class Alpha : QVPet
{
    private const float Radius = 6, FireRadius = 5;

    public SceneObject? howlVfxPrefab;
    public SceneObject? howlVfxBuffPrefab;

    [NotAuthored] public bool howlBuffActive;

    private Routine? fire;
    private bool leadsPack;

    public float packDamageIncrease => Perk(ItemRank.Epic, 0);
    public float divineSummonChance => Perk(ItemRank.Divine, 0);
    public float divineSummonDuration => Perk(ItemRank.Divine, 1);

    /// <summary>Percent of the wolf's own damage.</summary>
    public float celestialBurnDamage => Perk(ItemRank.Celestial, 0);

    public float celestialBurnInterval => Perk(ItemRank.Celestial, 1);
    public float eternalAttackCount => Perk(ItemRank.Eternal, 0);

    /// <summary>For each companion.</summary>
    public float eternalDamageBuff => Perk(ItemRank.Eternal, 1);

    public float eternalDamageBuffDuration => Perk(ItemRank.Eternal, 2);

    private static bool IsBowActive => ST.MasteryManager.activeMasteryCache == WeaponMasteryType.Bow;

    protected override void Started()
    {
        base.Started();
        if (!IsWorn)
            return;
        // The talents' beasts go, and come again as his pack.
        if (IsBowActive)
            ST.MasteryManager.ForceRebuildTalents();
        leadsPack = itemRank >= ItemRank.Epic;
        itemData.OnUpdate += LeadPack;
        itemData.OnUpdate += CatchFire;
        ST.MasteryManager.OnMasteryChange += CatchFire;
        CatchFire();
    }

    protected override void Destroyed()
    {
        if (GameLoop.IsEnding)
            return;
        base.Destroyed();
        if (!IsWorn)
            return;
        itemData.OnUpdate -= LeadPack;
        itemData.OnUpdate -= CatchFire;
        ST.MasteryManager.OnMasteryChange -= CatchFire;
        ST.MasteryManager.ForceRebuildTalents();
    }

    /// <summary>When he reaches the rank while he runs beside his owner, the beasts that are there become his pack.</summary>
    private void LeadPack()
    {
        if (leadsPack == itemRank >= ItemRank.Epic)
            return;
        leadsPack = !leadsPack;
        if (!IsBowActive)
            return;
        ST.MasteryManager.ForceRebuildTalents();
        ST.MasteryManager.ScheduleTalentUpdate();
    }

    /// <summary>He burns as long as his owner holds a bow; also when he reaches the rank while he runs beside him.</summary>
    private void CatchFire()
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
            // The dead hurt nobody, and rise again.
            if (!owner.Alive() || petInstance is null)
                yield break;
            StrikeArea(Body.Position, FireRadius, ST.Percent(GetDamage(), celestialBurnDamage), SourceOf("Alpha Fire Aura"));
        }
    }

    protected override void Strike(QVActor target)
    {
        Flash(Body.Position + Vector3.UnitY * 0.1f, 2);
        StrikeArea(Body.Position, Radius, GetDamage());
        if (itemRank == ItemRank.Eternal && IsBowActive && !howlBuffActive && attackCounter % eternalAttackCount == 0)
            Howl();
    }

    private void Howl()
    {
        howlBuffActive = true;
        float seconds = eternalDamageBuffDuration, amount = eternalDamageBuff * controller!.GetCompanionCount();
        Lend(seconds, [(Stat.AllDamage, amount)], () => howlBuffActive = false);
        PlaySound("AlphaHowl");
        ShowBuff(amount, seconds, $"<color=green>+{amount}%</color>");
        if (howlVfxPrefab is { } howl)
            ST.GameplayManager.SpawnVfx(howl, Body.Position, Quaternion.Identity, 5, Body);
        if (howlVfxBuffPrefab is { } buff)
            ST.GameplayManager.SpawnVfx(buff, owner.Transform.Position, Quaternion.Identity, 3, owner.Transform);
    }
}

/// <summary>What the wolf needs of his body.</summary>
public sealed class AlphaReferences : Component
{
    private static readonly Color rim = new(1, 0.5f, 0.15f);

    /// <summary>Hidden until he burns.</summary>
    public ParticleSystem fireVfx = null!;

    public SkinnedRenderer rendererComp = null!;

    public void ShowFire(bool isOn)
    {
        fireVfx.Object.Active = isOn;
        if (isOn)
            fireVfx.Play();
        rendererComp.EdgeLight = isOn ? rim : Color.Transparent;
    }
}
