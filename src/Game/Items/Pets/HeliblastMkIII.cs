using System.Numerics;

namespace Game;

/// <summary>
/// A drone that belongs to the rifle mastery and fires explosive shells. At rank Eternal, beams of the rifle's talents can trigger an overdrive,
/// which grants the owner a bonus.
/// </summary>
public sealed class HeliblastMkIII : QVPet
{
    private const string BeamStrike = "HeliblastBeamStrike";
    private const float BurstRadius = 4.5f, ShellSpeed = 8;

    private HeliblastMkIIIReferences? _references;
    private bool _isOverdrive;

    public float epicDamagePercent => PerkValue(ItemRank.Epic, 0);
    public float divineRadiusIncrease => PerkValue(ItemRank.Divine, 0);
    public float divineDamageIncrease => PerkValue(ItemRank.Divine, 1);
    public float divineDamageIncreaseSingle => PerkValue(ItemRank.Divine, 2);
    public float celestialDamageIncrease => PerkValue(ItemRank.Celestial, 0);
    public float eternalChance => PerkValue(ItemRank.Eternal, 0);
    public float eternalBuff => PerkValue(ItemRank.Eternal, 1);
    public float eternalBuffDuration => PerkValue(ItemRank.Eternal, 2);

    private HeliblastMkIIIReferences? references => _references.OrNull() ?? (_references = petInstance?.Get<HeliblastMkIIIReferences>());

    protected override void Equipped()
    {
        base.Equipped();
        controller?.OnEvent += OnEvent;
    }

    protected override void Unequipped()
    {
        DisableOverdrive();
        base.Unequipped();
    }

    private void OnEvent(string eventKey)
    {
        if (eventKey == BeamStrike && !_isOverdrive && itemRank == ItemRank.Eternal && Rng.Percent(eternalChance))
            EnableOverdrive();
    }

    public void EnableOverdrive()
    {
        if (_isOverdrive || references is not { } parts)
            return;
        _isOverdrive = true;
        parts.overdriveVfx.Play();
        parts.lineRenderer.Enabled = true;
        float seconds = eternalBuffDuration;
        var glow = parts.overdriveVfx.Object.Instantiate(owner.center.Position, Quaternion.Identity, owner.center);
        glow.Get<ParticleSystem>()!.Play();
        glow.Destroy(seconds);
        SetBonus(Stat.Overkill, eternalBuff);
        ShowBuff(0, seconds);
        this.CallAfter(DisableOverdrive, seconds);
    }

    public void DisableOverdrive()
    {
        if (!_isOverdrive)
            return;
        _isOverdrive = false;
        SetBonus(Stat.Overkill, 0);
        if (references is not { } parts)
            return;
        parts.overdriveVfx.StopEmitting();
        parts.lineRenderer.Enabled = false;
    }

    protected override void Frame()
    {
        if (_isOverdrive && references is { } parts)
            parts.lineRenderer.SetPoints(parts.spinePoint.Position, owner.center.Position);
    }

    protected override void AttackTarget(QVActor target)
    {
        ShowMuzzleVfx(Head);
        Shoot(target, ProjectileOnHitHeliblast, ShellSpeed);
    }

    private void ProjectileOnHitHeliblast(ProjectileActors actors, Vector3 hitPosition)
    {
        if (!actors.receiver.Alive())
            return;
        HitArea(hitPosition, BurstRadius, GetDamage());
        ShowVfx(hitVfxPrefab, hitPosition, 2.5f);
    }
}

/// <summary>The parts of the drone's model that <see cref="HeliblastMkIII"/> uses.</summary>
public sealed class HeliblastMkIIIReferences : Component
{
    public ParticleSystem overdriveVfx = null!;

    /// <summary>The beam between the drone and its owner, visible during the overdrive.</summary>
    public LineRenderer lineRenderer = null!;

    /// <summary>The point on the drone at which the beam starts.</summary>
    public Transform spinePoint = null!;
}
