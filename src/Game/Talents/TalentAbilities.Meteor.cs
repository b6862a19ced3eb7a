using System.Numerics;

namespace Game;

public partial class TalentAbilities
{
    private const int MeteorShowerTalent = 136;

    private const float MeteorFall = 0.9f;
    private const float MeteorRadius = 3.5f;

    // Of the shower: how far the meteors of one strike, and how far apart they come down.
    private const float ShowerRadius = 4.25f;
    private const float ShowerSpread = 5;
    private const float ShowerInterval = 0.25f;

    private const float VoidStormRadius = 3;
    private const float VoidStormInterval = 0.5f;

    [NotAuthored] public TalentEffectParams meteorShowerParams;

    /// <summary>The comet that is being cast follows another one and brings no third.</summary>
    [NotAuthored] public bool cometCantRepeat;

    public void MeteorShower(TalentEffectParams parameters) => meteorShowerParams = parameters;

    /// <summary>
    /// A meteor falls on the middle of the targets; for some it is a shower of smaller ones. An item makes comets of the void of them: stronger,
    /// then larger, then with a storm where they fall, then sometimes followed by another. Each of these needs the ones before it.
    /// </summary>
    public void Meteor(TalentEffectParams parameters)
    {
        bool isVoid = IsTalentModifierExists("NebbyVoidComet");
        bool isLarger = isVoid && IsTalentModifierExists("NebbySizeIncrease");
        bool bringsStorm = isLarger && IsTalentModifierExists("NebbyVoidStorm");
        float size = isLarger ? 1 + GetTalentModifierValue("NebbySizeIncrease", 0) / 100 : 1;
        if (bringsStorm && !cometCantRepeat && IsTalentModifierExists("NebbyChainComet") && Passes(GetTalentModifierValue("NebbyChainComet", 0)))
            this.CallAfter(Repeat, 0.75f);

        var aim = ownerHumanoid?.targeter.OrNull()?.GetCenterOfTargets() ?? owner.Transform.Position + owner.Transform.Forward * 5;
        if (owner.talents.IsTalentExists(MeteorShowerTalent))
            Shower();
        else
            Single();

        void Repeat()
        {
            cometCantRepeat = true;
            Meteor(parameters);
            cometCantRepeat = false;
        }

        void Shower()
        {
            float spread = isLarger ? ShowerSpread - ST.Percent(ShowerSpread, GetTalentModifierValue("NebbySizeIncrease", 1)) : ShowerSpread;
            float damage = MeteorDamage();
            for (int i = 0; i < meteorShowerParams.count; i++)
            {
                bool isFirst = i == 0;
                var place = isFirst ? aim : aim + new Vector3(Rng.Between(-spread, spread), 0, Rng.Between(-spread, spread));
                this.CallAfter(() => Fall(isVoid ? "VoidCometSwarm" : "MeteorSwarm", place, () => Land(place, isFirst)), i * ShowerInterval);
            }

            void Land(Vector3 place, bool isFirst)
            {
                if (isFirst)
                    LeaveStorm(damage);
                ST.AudioManager.PlaySound("MeteorCrash");
                ST.CameraManager.TriggerShake(CameraShake.Small, true);
                DealArea(place, ShowerRadius * size, ST.Percent(damage, meteorShowerParams.power), parameters.talentId);
            }
        }

        void Single() => Fall(isVoid ? "VoidCometSingle" : "MeteorSingle", aim, () =>
        {
            foreach (string crash in (ReadOnlySpan<string>)["MeteorCrash", "MeteorCrash2", "MeteorCrash3"])
                ST.AudioManager.PlaySound(crash);
            ST.CameraManager.TriggerShake(CameraShake.Medium);
            float radius = MeteorRadius * size, damage = MeteorDamage();
            LeaveStorm(damage);
            foreach (var struck in ST.GameplayManager.GetEnemiesInArea(aim, radius))
                // A large body may reach into the fire from outside.
                if (1 - Vector3.Distance(aim, struck.Transform.Position) / radius is > 0 and var nearness)
                    Deal(struck, damage * nearness, parameters.talentId);
        });

        void Fall(string template, Vector3 place, Action land)
        {
            if (Show(template, place, MeteorFall + 5) is { } meteor)
                meteor.Transform.LocalScale *= size;
            ST.AudioManager.PlaySound("MeteorStart");
            this.CallAfter(land, MeteorFall);
        }

        float MeteorDamage()
        {
            float damage = Damage(parameters.power);
            return isVoid ? damage + ST.Percent(damage, GetTalentModifierValue("NebbyVoidComet", 0)) : damage;
        }

        void LeaveStorm(float damage)
        {
            if (!bringsStorm)
                return;
            float seconds = GetTalentModifierValue("NebbyVoidStorm", 1);
            var place = aim + new Vector3(Rng.Between(-0.5f, 0.5f), 0, Rng.Between(-0.5f, 0.5f));
            if (Show("VoidStorm", place, seconds + 2) is { } storm)
            {
                SetDontDestroyOnLoad(storm);
                this.CallAfter(() => DieDown(storm.Transform, 2), seconds);
            }
            Run(TickingAreaStationarySpecificDamage(
                parameters.talentId, ST.Percent(damage, GetTalentModifierValue("NebbyVoidStorm", 0)) * VoidStormInterval / seconds, VoidStormInterval, seconds,
                VoidStormRadius, place));
        }
    }
}
