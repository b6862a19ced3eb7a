using System.Numerics;

namespace Game;

public partial class TalentAbilities
{
    // Talents that change an ability of another one.
    private const int ShatteringIceTalent = 123;
    private const int StaticDischargeTalent = 127;

    private const float ShatteringIceRadius = 2.5f;
    private const float ThunderstormRadius = 5.5f;

    [NotAuthored] public bool iceLanceOnCooldown;
    [NotAuthored] public TalentEffectParams shatteringIceParams;
    [NotAuthored] public TalentEffectParams staticDischargeParams;

    public void ShatteringIce(TalentEffectParams parameters) => shatteringIceParams = parameters;

    public void StaticDischarge(TalentEffectParams parameters) => staticDischargeParams = parameters;

    /// <summary>Lances of ice fly from behind the owner, each at any of the targets; for some they burst.</summary>
    public void IceLance(TalentEffectParams parameters)
    {
        if (iceLanceOnCooldown || !Passes(parameters.chance) || ownerHumanoid is not { targeter.activeTargets: { Count: > 0 } active })
            return;
        iceLanceOnCooldown = true;
        var targets = active.ToArray();
        for (int i = 0; i < parameters.count; i++)
        {
            ST.AudioManager.PlaySound("IceLance");
            var start = owner.Transform.Position + owner.Transform.Forward * Rng.Between(-4f, -3f) + owner.Transform.Right * Rng.Between(-4f, 4f) + Vector3.UnitY * 3;
            ST.ProjectileManager.AddGuidedProjectile(new(
                true, ST.MasteryManager.GetTalentPrefab("IceLance"), start, new(owner, Rng.Pick(targets)), Hit, travelSpeed: Rng.Between(8f, 12f),
                animatedAppear: true, easing: ZavikEase.InQuad, easingMagnitude: Rng.Between(3f, 4f)));
        }
        this.CallAfter(() => iceLanceOnCooldown = false, parameters.cooldown);

        void Hit(ProjectileActors actors, Vector3 place)
        {
            Strike(actors.receiver, parameters.power, parameters.talentId);
            if (!owner.talents.IsTalentExists(ShatteringIceTalent))
                return;
            Show("ShatteringIce", place, 3);
            StrikeArea(place, ShatteringIceRadius, shatteringIceParams.power, ShatteringIceTalent);
        }
    }

    /// <summary>Lightning strikes one place again and again; for some the storm ends with a discharge.</summary>
    public void Thunderstorm(TalentEffectParams parameters)
    {
        var place = ownerHumanoid?.targeter.OrNull()?.GetCenterOfTargets() ?? owner.Transform.Position + owner.Transform.Forward * 5;
        float interval = Interval(parameters.everyXSeconds);
        ST.AudioManager.PlaySound("Thunderstorm");
        for (int i = 1; i <= parameters.duration / interval; i++)
            this.CallAfter(() => Lightning(parameters.power, parameters.talentId), i * interval);
        if (owner.talents.IsTalentExists(StaticDischargeTalent))
            this.CallAfter(Discharge, parameters.duration + interval * 0.5f);
        Show("Thunderstorm", place, parameters.duration + 2);

        void Lightning(float power, int talentId)
        {
            ST.AudioManager.PlaySound("LightningHitSfx");
            StrikeArea(place, ThunderstormRadius, power, talentId);
        }

        void Discharge()
        {
            Show("StaticDischarge", place, 5);
            this.CallAfter(
                () =>
                {
                    ST.CameraManager.TriggerShake(CameraShake.Small);
                    Lightning(staticDischargeParams.power, StaticDischargeTalent);
                },
                0.45f);
        }
    }
}
