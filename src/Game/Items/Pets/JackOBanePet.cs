using System.Numerics;

namespace Game;

/// <summary>
/// A pumpkin that slams the ground. At rank Divine and above, it throws bombs that grant its owner a bonus when he touches them. At rank Celestial and above,
/// an aura damages enemies around it.
/// </summary>
public sealed class JackOBanePet : QVPet
{
    private const float SlamRadius = 6, Ahead = 1.25f, AuraRadius = 6, AuraFactor = 4;
    private const float MinBombDistance = 4, MaxBombDistance = 10, BombSeconds = 10;

    public JackOBomb jackOBombPrefab = null!;
    public SceneObject? jackOBombExplodeVfxPrefab;
    public SceneObject jackOAuraVfxPrefab = null!;

    /// <summary>Chance of each attack to throw a bomb, in percent.</summary>
    public float pumpkingThrowChance = 15;

    /// <summary>Bonus to <see cref="Stat.Overkill"/> for each bomb that the owner touches.</summary>
    public float divineBuffAmount = 10;

    public float divineBuffDuration = 5;
    public float auraDamageInterval = 1;

    private readonly List<SceneObject> bombs = [];
    private SceneObject? activeAuraVfx;
    private float activeBuffAmount;
    private float auraTimer;

    public string divineBuffName => NameOf(Stat.Overkill);

    public float auraDamage => GetDamage() * AuraFactor;

    protected override void ItemChanged() => ApplyBonus();

    protected override void Unequipped()
    {
        base.Unequipped();
        activeAuraVfx.OrNull()?.Destroy();
        foreach (var bomb in bombs)
            bomb.OrNull()?.Destroy();
    }

    /// <summary>Adds the aura once the pet has reached rank Celestial, which can happen while it is equipped.</summary>
    public void ApplyBonus()
    {
        if (itemRank < ItemRank.Celestial || activeAuraVfx is not null || petInstance is null)
            return;
        activeAuraVfx = jackOAuraVfxPrefab.Instantiate(Body.Position, Quaternion.Identity);
        activeAuraVfx.SurvivesSceneLoads = true;
    }

    protected override void Frame()
    {
        if (!activeAuraVfx.Alive() || petInstance is null)
            return;
        // The pet floats, but its aura belongs on the ground.
        activeAuraVfx.Transform.Position = Body.Position.WithY(owner.Transform.Position.Y);
        auraTimer += Time.Step;
        if (auraTimer < auraDamageInterval)
            return;
        auraTimer = 0;
        HitArea(Body.Position, AuraRadius, auraDamage, SourceOf("Pumpkin Aura"));
    }

    protected override void AttackTarget(QVActor target)
    {
        var position = Body.Position + Body.Forward * Ahead;
        // The pet floats, but its attack hits the ground.
        ShowMuzzleVfx(ST.OnGround(position), 2);
        HitArea(position, SlamRadius, GetDamage());
        if (itemRank >= ItemRank.Divine && Rng.Percent(pumpkingThrowChance))
            SpawnBomb();
    }

    public void SpawnBomb()
    {
        ST.AudioManager.PlaySound("ShieldThrow1", isForced: true);
        var position = ST.GetRandomWalkablePosInRing(owner.Transform.Position, MinBombDistance, MaxBombDistance);
        var bomb = jackOBombPrefab.Instantiate(position, Quaternion.Identity);
        bombs.Add(bomb.Object);
        bomb.touchTriggerer.OnTouchTriggered += toucher => OnBombTouched(toucher, bomb);
        bomb.OnTimerFinish += Remove;
        bomb.StartTimer(BombSeconds);
    }

    private void Remove(JackOBomb bomb)
    {
        bombs.Remove(bomb.Object);
        bomb.Object.Destroy();
    }

    private void OnBombTouched(QVActor toucher, JackOBomb touchedBomb)
    {
        if (toucher.team != CharacterTeam.Player || touchedBomb.touchedByPlayer)
            return;
        touchedBomb.touchedByPlayer = true;
        PlaySound("JackoBombHit");
        PlaySound("ShieldThrow1");
        ShowVfx(jackOBombExplodeVfxPrefab, touchedBomb.Transform.Position, 2);
        activeBuffAmount += divineBuffAmount;
        owner.stats.AddTemporaryBonus(Stat.Overkill, divineBuffAmount, divineBuffDuration, () =>
        {
            activeBuffAmount = MathF.Max(0, activeBuffAmount - divineBuffAmount);
            if (this.Alive() && activeBuffAmount > 0)
                auraTracker.UpdateStacks(damageSourceTag, (int)activeBuffAmount, 0);
        });
        ShowBuff(activeBuffAmount, divineBuffDuration, divineBuffName, 0);
        Remove(touchedBomb);
    }
}
