using System.Numerics;

namespace Game;

/// <summary>A cat whose voice goes through everybody.</summary>
public sealed class MrMittens : QVPet
{
    private const ItemRank meowwaveRank = ItemRank.Divine, meowwaveBurstRank = ItemRank.Eternal;
    private const float meowwaveDefaultDamagePercent = 300;
    private const float Way = 20, WaySeconds = 1.3f, GrowSeconds = 0.3f, BetweenWaves = 0.2f;

    public TouchTriggerer meowwaveVfxPrefab = null!;

    /// <summary>On each of those whom a wave strikes.</summary>
    public SceneObject? meowwaveVfxHitPrefab;

    /// <summary>A wave comes with every so-manieth attack.</summary>
    public int attackCount = 10;

    /// <summary>In percent: an eternal one sends three stronger waves.</summary>
    public float meowWaveBoostChance = 30;

    /// <summary>How much stronger they are, in percent.</summary>
    public float meowWaveBoostPercent = 150;

    public float meowWaveDamage => ST.Percent(GetDamage(), meowwaveDefaultDamagePercent);

    public float meowWaveBoostedDamage => meowWaveDamage + ST.Percent(meowWaveDamage, meowWaveBoostPercent);

    protected override void Strike(QVActor target)
    {
        Flash(Head);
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
            this.CallAfter(() => SendWave(target, meowWaveBoostedDamage), BetweenWaves * i);
    }

    /// <summary>A wave on its way strikes even if the cat is gone.</summary>
    private void SendWave(QVActor target, float damage)
    {
        if (petInstance is null || !target.Alive())
            return;
        var start = Body.Position;
        var direction = (target.Transform.Position - start).Flat().Unit();
        var wave = meowwaveVfxPrefab.Instantiate(start, direction == Vector3.Zero ? Quaternion.Identity : Rotations.Look(direction));
        wave.OnTouchTriggered += struck =>
        {
            Hit(struck, damage);
            Show(meowwaveVfxHitPrefab, struck.head.Position);
        };
        wave.Transform.TweenPosition(start + direction * Way, WaySeconds).Ease(Ease.Linear).OnEnd(() => wave.Object.Destroy());
        wave.Transform.TweenScale(1.5f, GrowSeconds).From(new Vector3(0.25f));
    }
}
