using System.Numerics;

namespace Game;

/// <summary>The rifle's drone: its shells burst. Beams of the rifle's talents can drive an eternal one beyond itself, and its owner with it.</summary>
public sealed class HeliblastMkIII : QVPet
{
    private const string BeamStrike = "HeliblastBeamStrike";
    private const float BurstRadius = 4.5f, ShellSpeed = 8;

    private HeliblastMkIIIReferences? _references;
    private bool _isOverdrive;

    /// <summary>What the overdrive has given the owner.</summary>
    private float overkillAdded;

    public float epicDamagePercent => Perk(ItemRank.Epic, 0);
    public float divineRadiusIncrease => Perk(ItemRank.Divine, 0);
    public float divineDamageIncrease => Perk(ItemRank.Divine, 1);
    public float divineDamageIncreaseSingle => Perk(ItemRank.Divine, 2);
    public float celestialDamageIncrease => Perk(ItemRank.Celestial, 0);
    public float eternalChance => Perk(ItemRank.Eternal, 0);
    public float eternalBuff => Perk(ItemRank.Eternal, 1);
    public float eternalBuffDuration => Perk(ItemRank.Eternal, 2);

    private HeliblastMkIIIReferences? references => _references.OrNull() ?? (_references = petInstance?.Get<HeliblastMkIIIReferences>());

    protected override void Started()
    {
        base.Started();
        controller?.OnEvent += OnEvent;
    }

    protected override void Destroyed()
    {
        if (GameLoop.IsEnding)
            return;
        controller?.OnEvent -= OnEvent;
        DisableOverdrive();
        base.Destroyed();
    }

    private void OnEvent(string eventKey)
    {
        if (eventKey == BeamStrike && !_isOverdrive && itemRank == ItemRank.Eternal && Rolls(eternalChance))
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
        overkillAdded = eternalBuff;
        owner.stats.AddStat(Stat.Overkill, overkillAdded);
        ShowBuff(0, seconds);
        this.CallAfter(DisableOverdrive, seconds);
    }

    public void DisableOverdrive()
    {
        if (!_isOverdrive)
            return;
        _isOverdrive = false;
        owner.stats.RemoveStat(Stat.Overkill, overkillAdded);
        overkillAdded = 0;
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

    protected override void Strike(QVActor target)
    {
        Flash(Head);
        Shoot(target, ProjectileOnHitHeliblast, ShellSpeed);
    }

    private void ProjectileOnHitHeliblast(ProjectileActors actors, Vector3 hitPosition)
    {
        if (!actors.receiver.Alive())
            return;
        StrikeArea(hitPosition, BurstRadius, GetDamage());
        Show(hitVfxPrefab, hitPosition, 2.5f);
    }
}

/// <summary>What the drone needs of its body.</summary>
public sealed class HeliblastMkIIIReferences : Component
{
    public ParticleSystem overdriveVfx = null!;

    /// <summary>The beam between the drone and its owner.</summary>
    public LineRenderer lineRenderer = null!;

    /// <summary>Where it leaves the drone.</summary>
    public Transform spinePoint = null!;
}
