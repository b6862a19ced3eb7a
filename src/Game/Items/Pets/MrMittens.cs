using System.Numerics;

namespace Game;

/// <summary>A cat that sends out sound waves at rank Divine and above. The waves pass through all enemies in their path.</summary>
public sealed class MrMittens : QVPet
{
    private const ItemRank meowwaveRank = ItemRank.Divine, meowwaveBurstRank = ItemRank.Eternal;
    private const float meowwaveDefaultDamagePercent = 300;
    private const float WaveRange = 20, WaveSeconds = 1.3f, GrowSeconds = 0.3f, WaveInterval = 0.2f;

    public TouchTriggerer meowwaveVfxPrefab = null!;

    /// <summary>Shown on each enemy that a wave hits.</summary>
    public SceneObject? meowwaveVfxHitPrefab;

    /// <summary>How many attacks it takes to trigger a wave.</summary>
    public int attackCount = 10;

    /// <summary>Chance to send three stronger waves instead of one at rank Eternal, in percent.</summary>
    public float meowWaveBoostChance = 30;

    /// <summary>Damage bonus of the stronger waves, in percent.</summary>
    public float meowWaveBoostPercent = 150;

    public float meowWaveDamage => ST.Percent(GetDamage(), meowwaveDefaultDamagePercent);

    public float meowWaveBoostedDamage => meowWaveDamage + ST.Percent(meowWaveDamage, meowWaveBoostPercent);

    protected override void AttackTarget(QVActor target)
    {
        ShowMuzzleVfx(Head);
        Shoot(target, ProjectileOnHit);
        if (itemRank >= meowwaveRank && attackCounter % attackCount == 0)
            ShootMeowwave(target);
    }

    public void ShootMeowwave(QVActor target)
    {
        if (itemRank != meowwaveBurstRank || Rng.Value >= meowWaveBoostChance / 100)
        {
            SendWave(target, meowWaveDamage);
            return;
        }
        SendWave(target, meowWaveBoostedDamage);
        for (int i = 1; i < 3; i++)
            this.CallAfter(() => SendWave(target, meowWaveBoostedDamage), WaveInterval * i);
    }

    /// <summary>Sends a wave toward the target. The wave deals damage even if the cat disappears in the meantime.</summary>
    private void SendWave(QVActor target, float damage)
    {
        if (petInstance is null || !target.Alive())
            return;
        var start = Body.Position;
        var direction = (target.Transform.Position - start).Flat().Unit();
        var wave = meowwaveVfxPrefab.Instantiate(start, direction == Vector3.Zero ? Quaternion.Identity : Rotations.Look(direction));
        wave.OnTouchTriggered += hitActor =>
        {
            Hit(hitActor, damage);
            ShowVfx(meowwaveVfxHitPrefab, hitActor.head.Position);
        };
        wave.Transform.TweenPosition(start + direction * WaveRange, WaveSeconds).Ease(Ease.Linear).OnEnd(() => wave.Object.Destroy());
        wave.Transform.TweenScale(1.5f, GrowSeconds).From(new Vector3(0.25f));
    }
}
