using System.Numerics;

namespace Game;

/// <summary>Throws a shield of light at the hero's targets. Its damage increases with the hero's armor.</summary>
public sealed class JewelEternalEmerald : JewelEffect
{
    private const float Radius = 8, FlightDelay = 0.2f, FlightSeconds = 0.5f;

    private float spectralShieldAttackCount => Parameter();
    private float spectralShieldDamagePercent => Parameter();
    private float spectralShieldDamageIncreaseByArmorPercent => Parameter();
    private float spectralShieldDamageIncreaseByPerArmor => Parameter();
    private float spectralShieldDamageIncrease => Parameter();
    private float spectralShieldDotDamagePercent => Parameter();
    private float spectralShieldDotTickRate => Parameter();
    private float spectralShieldDotDuration => Parameter();
    private float spectralShieldEveryXShieldHolyInfuse => Parameter();
    private float spectralShieldHolyInfuseArmorMultiplyPercent => Parameter();

    private int shieldCounter;

    protected override void OnAttackHit(int attackCount)
    {
        if (!IsNth(attackCount, spectralShieldAttackCount))
            return;
        float armor = player.stats.GetActualStatCapped(Stat.Armor);
        float damage = GetDamage(spectralShieldDamagePercent + armor / spectralShieldDamageIncreaseByPerArmor * spectralShieldDamageIncreaseByArmorPercent);
        bool isHoly = IsStarUnlocked(5) && IsNth(++shieldCounter, spectralShieldEveryXShieldHolyInfuse);
        if (isHoly)
            damage *= ST.Percent(armor, spectralShieldHolyInfuseArmorMultiplyPercent);
        var hero = player.Transform;
        var target = GetCenterOfTargets() - hero.Forward * 0.6f + Vector3.UnitY;
        var start = hero.Position + hero.Forward * 1.5f + Vector3.UnitY;
        var shield = SpawnVfx(isHoly ? "EternalEmerald_SpectralShield_Max" : "EternalEmerald_SpectralShield", start, 1.8f);
        shield?.Transform.Rotation = hero.Rotation;
        DelayedAction(() => shield.OrNull()?.Transform.TweenPosition(target, FlightSeconds).Ease(Ease.InOutBack), FlightDelay);
        DelayedAction(() => Slam(target, damage, isHoly ? "Holy Spectral Shield" : "Spectral Shield"), FlightDelay + FlightSeconds);
    }

    private void Slam(Vector3 position, float damage, string name)
    {
        var hitActors = ST.GameplayManager.GetEnemiesInArea(position, Radius);
        if (hitActors.Count <= 1 && IsStarUnlocked(2))
            damage += ST.Percent(damage, spectralShieldDamageIncrease);
        foreach (var actor in hitActors)
        {
            Hit(actor, damage, name + " Slam");
            if (IsStarUnlocked(3))
                Afflict(
                    actor, ST.Percent(damage, spectralShieldDotDamagePercent), spectralShieldDotDuration,
                    spectralShieldDotTickRate, ST.GetDotTypeForMastery(), name);
        }
    }
}
