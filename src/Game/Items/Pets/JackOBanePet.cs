using System.Numerics;

namespace Game;

/// <summary>A pumpkin that throws bombs for its owner to burst, and burns whoever comes near.</summary>
public sealed class JackOBanePet : QVPet
{
    private const float SlamRadius = 6, Ahead = 1.25f, AuraRadius = 6, AuraFactor = 4;
    private const float NearestBomb = 4, FarthestBomb = 10, BombSeconds = 10;

    public JackOBomb jackOBombPrefab = null!;
    public SceneObject? jackOBombExplodeVfxPrefab;
    public SceneObject jackOAuraVfxPrefab = null!;

    /// <summary>In percent, for each attack.</summary>
    public float pumpkingThrowChance = 15;

    /// <summary>Overkill for each bomb that bursts.</summary>
    public float divineBuffAmount = 10;

    public float divineBuffDuration = 5;
    public float auraDamageInterval = 1;

    private readonly List<SceneObject> bombs = [];
    private SceneObject? activeAuraVfx;
    private float activeBuffAmount;
    private float auraTimer;

    public string divineBuffName => NameOf(Stat.Overkill);

    public float auraDamage => GetDamage() * AuraFactor;

    protected override void Started()
    {
        base.Started();
        if (!IsWorn || petInstance is null)
            return;
        itemData.OnUpdate += ApplyBonus;
        ApplyBonus();
    }

    protected override void Destroyed()
    {
        if (GameLoop.IsEnding)
            return;
        base.Destroyed();
        if (!IsWorn)
            return;
        activeAuraVfx.OrNull()?.Destroy();
        foreach (var bomb in bombs)
            bomb.OrNull()?.Destroy();
        itemData.OnUpdate -= ApplyBonus;
    }

    /// <summary>The aura, also when the pet reaches its rank while it is worn.</summary>
    public void ApplyBonus()
    {
        if (itemRank < ItemRank.Celestial || activeAuraVfx is not null)
            return;
        itemData.OnUpdate -= ApplyBonus;
        activeAuraVfx = jackOAuraVfxPrefab.Instantiate(Body.Position, Quaternion.Identity);
        activeAuraVfx.SurvivesSceneLoads = true;
    }

    protected override void Frame()
    {
        if (!activeAuraVfx.Alive() || petInstance is null)
            return;
        // It lies on the ground under the floating pet.
        activeAuraVfx.Transform.Position = Body.Position.WithY(owner.Transform.Position.Y);
        auraTimer += Time.Step;
        if (auraTimer < auraDamageInterval)
            return;
        auraTimer = 0;
        StrikeArea(Body.Position, AuraRadius, auraDamage, SourceOf("Pumpkin Aura"));
    }

    protected override void Strike(QVActor target)
    {
        var place = Body.Position + Body.Forward * Ahead;
        // He floats, the ground under him bursts.
        Flash(ST.OnGround(place), 2);
        StrikeArea(place, SlamRadius, GetDamage());
        if (itemRank >= ItemRank.Divine && Rolls(pumpkingThrowChance))
            SpawnBomb();
    }

    public void SpawnBomb()
    {
        ST.AudioManager.PlaySound("ShieldThrow1", isForced: true);
        var place = ST.GetRandomWalkablePosInRing(owner.Transform.Position, NearestBomb, FarthestBomb);
        var bomb = jackOBombPrefab.Instantiate(place, Quaternion.Identity);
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
        Show(jackOBombExplodeVfxPrefab, touchedBomb.Transform.Position, 2);
        activeBuffAmount += divineBuffAmount;
        Lend(divineBuffDuration, [(Stat.Overkill, divineBuffAmount)], () =>
        {
            activeBuffAmount = MathF.Max(0, activeBuffAmount - divineBuffAmount);
            if (this.Alive() && activeBuffAmount > 0)
                auraTracker.UpdateStacks(damageSourceTag, (int)activeBuffAmount, 0);
        });
        ShowBuff(activeBuffAmount, divineBuffDuration, divineBuffName, 0);
        Remove(touchedBomb);
    }
}
