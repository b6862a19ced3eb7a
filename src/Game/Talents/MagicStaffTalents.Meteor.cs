using System.Numerics;

namespace Game;

public partial class MagicStaffTalents
{
    private const int MeteorShowerTalent = 136;

    [NotAuthored] public TalentEffectParams meteorShowerParams;

    /// <summary>Whether the current comet was triggered by another one. If so, it can't trigger a third.</summary>
    [NotAuthored] public bool cometCantRepeat;

    public void MeteorShower(TalentEffectParams parameters) => meteorShowerParams = parameters;

    /// <summary>
    /// Drops a meteor on the center of the targets, or several smaller ones with Meteor Shower. A pet can turn them into stronger void comets. The pet's higher
    /// ranks make them larger, add a storm at the point of impact, and give them a chance to trigger another comet.
    /// </summary>
    public void Meteor(TalentEffectParams parameters)
    {
        var meteor = new FallingMeteor(this, parameters);
        if (!cometCantRepeat && meteor.RollRepeat())
            this.CallAfter(Repeat, 0.75f);
        if (owner.talents.IsTalentExists(MeteorShowerTalent))
            meteor.Shower();
        else
            meteor.Strike();

        void Repeat()
        {
            cometCantRepeat = true;
            Meteor(parameters);
            cometCantRepeat = false;
        }
    }

    private sealed class FallingMeteor
    {
        private const string Void = "NebbyVoidComet";
        private const string Larger = "NebbySizeIncrease";
        private const string Storm = "NebbyVoidStorm";
        private const string Chain = "NebbyChainComet";

        private const float FallSeconds = 0.9f;
        private const float Radius = 3.5f;

        // For showers: radius of each impact, maximum distance from the center along each axis, and seconds between meteors.
        private const float ShowerRadius = 4.25f;
        private const float ShowerSpread = 5;
        private const float ShowerInterval = 0.25f;

        private const float StormRadius = 3;
        private const float StormInterval = 0.5f;

        private readonly MagicStaffTalents abilities;
        private readonly TalentEffectParams parameters;
        private readonly Vector3 aim;
        private readonly bool isVoid;
        private readonly bool isLarger;
        private readonly bool bringsStorm;
        private readonly float size;

        public FallingMeteor(MagicStaffTalents abilities, TalentEffectParams parameters)
        {
            this.abilities = abilities;
            this.parameters = parameters;
            aim = abilities.TargetsCenter ?? abilities.owner.Transform.Position + abilities.owner.Transform.Forward * 5;
            isVoid = abilities.IsTalentModifierExists(Void);
            isLarger = isVoid && abilities.IsTalentModifierExists(Larger);
            bringsStorm = isLarger && abilities.IsTalentModifierExists(Storm);
            size = isLarger ? 1 + abilities.GetTalentModifierValue(Larger, 0) / 100 : 1;
        }

        /// <summary>Rolls whether this comet triggers another one.</summary>
        public bool RollRepeat() => bringsStorm && abilities.IsTalentModifierExists(Chain) && Rng.Percent(abilities.GetTalentModifierValue(Chain, 0));

        public void Strike() => Fall(isVoid ? "VoidCometSingle" : "MeteorSingle", aim, () =>
        {
            foreach (string crash in (ReadOnlySpan<string>)["MeteorCrash", "MeteorCrash2", "MeteorCrash3"])
                ST.AudioManager.PlaySound(crash);
            ST.CameraManager.TriggerShake(CameraShake.Medium);
            float radius = Radius * size, damage = Damage();
            LeaveStorm(damage);
            foreach (var hitActor in ST.GameplayManager.GetEnemiesInArea(aim, radius))
                // The center of a large enemy can be outside the area. Such an enemy takes no damage.
                if (1 - Vector3.Distance(aim, hitActor.Transform.Position) / radius is > 0 and var nearness)
                    abilities.Deal(hitActor, damage * nearness, parameters.talentId);
        });

        public void Shower()
        {
            float spread = isLarger ? ShowerSpread - ST.Percent(ShowerSpread, abilities.GetTalentModifierValue(Larger, 1)) : ShowerSpread;
            float damage = Damage();
            for (int i = 0; i < abilities.meteorShowerParams.count; i++)
            {
                bool isFirst = i == 0;
                var position = isFirst ? aim : aim + new Vector3(Rng.Between(-spread, spread), 0, Rng.Between(-spread, spread));
                abilities.CallAfter(() => Fall(isVoid ? "VoidCometSwarm" : "MeteorSwarm", position, () => LandOne(position, damage, isFirst)),
                    i * ShowerInterval);
            }
        }

        private void LandOne(Vector3 position, float damage, bool isFirst)
        {
            if (isFirst)
                LeaveStorm(damage);
            ST.AudioManager.PlaySound("MeteorCrash");
            ST.CameraManager.TriggerShake(CameraShake.Small, overridePrevious: true);
            abilities.DealArea(position, ShowerRadius * size, ST.Percent(damage, abilities.meteorShowerParams.power), parameters.talentId);
        }

        private void Fall(string template, Vector3 position, Action land)
        {
            if (Show(template, position, FallSeconds + 5) is { } meteor)
                meteor.Transform.LocalScale *= size;
            ST.AudioManager.PlaySound("MeteorStart");
            abilities.CallAfter(land, FallSeconds);
        }

        private float Damage() => IncreaseBy(abilities.Damage(parameters.power), isVoid ? abilities.GetTalentModifierValue(Void, 0) : 0);

        private void LeaveStorm(float damage)
        {
            if (!bringsStorm)
                return;
            float seconds = abilities.GetTalentModifierValue(Storm, 1);
            var position = aim + new Vector3(Rng.Between(-0.5f, 0.5f), 0, Rng.Between(-0.5f, 0.5f));
            if (Show("VoidStorm", position, seconds + 2) is { } storm)
            {
                SetDontDestroyOnLoad(storm);
                abilities.CallAfter(() => ShrinkAndDestroy(storm.Transform, 2), seconds);
            }
            float tick = ST.Percent(damage, abilities.GetTalentModifierValue(Storm, 0)) * StormInterval / seconds;
            abilities.Run(abilities.TickingAreaStationarySpecificDamage(parameters.talentId, tick, StormInterval, seconds, StormRadius, position));
        }
    }
}
