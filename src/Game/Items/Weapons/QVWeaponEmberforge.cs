using System.Numerics;

namespace Game;

/// <summary>A hammer that sends out a wave of embers with every fourth attack.</summary>
public sealed class QVWeaponEmberforge : QVMeleeWeapon
{
    private const int BlowsPerWave = 4;
    private const float WaveDamage = 8;

    public TouchTriggerer emberforgeWave = null!;

    [NotAuthored] public int attackCounter = 1;

    public override void OnHit(AnimationEvent? animationEvent)
    {
        base.OnHit(animationEvent);
        PlaySound("HammerSwing", volume: 0.9f, lowestPitch: 0.5f, highestPitch: 0.75f);
        Vector3 forward = owner.Forward, position = OwnerPosition + Vector3.UnitY;
        var rotation = Rotations.Look(forward);
        if (attackCounter % BlowsPerWave == 0)
            SendWave(position + forward * 0.25f + Vector3.UnitY * 0.5f, forward);
        Slash(position + forward * 0.25f, attackCounter % 2 == 0 ? rotation * Rotations.FromEuler(0, 0, 180) : rotation, 1.25f);
        if (Sweep(position + forward, SweepRadius(1)))
        {
            PlaySound("ThudHit", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
            PlaySound("HitType1", volume: 1, lowestPitch: 0.85f, highestPitch: 1);
        }
        attackCounter++;
    }

    private void SendWave(Vector3 start, Vector3 forward)
    {
        var wave = emberforgeWave.Instantiate(start, Rotations.Look(forward));
        wave.Transform.TweenPosition(start + forward * 8, 1.25).Ease(Ease.OutQuad);
        wave.OnTouchTriggered += EmberWaveHit;
        wave.Object.Destroy(1.5);
        PlaySound("FireMagicCast");
    }

    private void EmberWaveHit(QVActor enemy)
    {
        float amount = WaveDamage * owner.GetDamage();
        DealDamage(enemy, amount);
        LabeledHit(enemy, "Emberforge Wave", amount);
        if (itemRank >= ItemRank.Celestial1)
            DealDamageOverTime(enemy, amount, 2, 0.49f, DecayingDamageType.Fire);
        ShowHit(enemy);
    }
}
