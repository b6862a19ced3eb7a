using System.Numerics;

namespace Game;

public partial class TalentAbilities
{
    private const int SkyFallTalent = 160;

    private const float BoulderRoll = 3;
    private const float BoulderWay = 25;
    private const float SkyFallRadius = 3.7f;

    /// <summary>Part of the roll from which the boulder crumbles.</summary>
    private const float BoulderCrumbles = 0.75f;

    [NotAuthored] public TalentEffectParams skyfallParams;

    public void SkyFall(TalentEffectParams parameters) => skyfallParams = parameters;

    /// <summary>
    /// A boulder drops behind the owner and rolls past him through his enemies; for some rocks fall on it on its way. A pet splits it, which adds
    /// to its damage, and then melts it.
    /// </summary>
    public void Boulder(TalentEffectParams parameters)
    {
        var (ahead, from) = (Forward, owner.Transform.Position);
        bool isSplit = IsTalentModifierExists("WardenBoulderSplit"), isMolten = isSplit && IsTalentModifierExists("WardenLavaBoulder");
        var start = from - ahead * 8 + Vector3.UnitY * 4;
        if (ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", start) is { } poof)
        {
            poof.Transform.LocalScale *= 2;
            poof.Destroy(2);
        }
        if (ST.MasteryManager.InstantiateTalentPrefab(isSplit ? "BoulderShattered" : "Boulder", start, Rotations.Look(ahead))?.Get<BoulderController>() is not { } boulder)
            return;
        SetDontDestroyOnLoad(boulder.Object);
        boulder.OnTriggerEntered += Hit;
        if (isMolten)
            boulder.SetMolten();
        ST.AudioManager.PlaySound("BoulderSpawn");
        var way = boulder.Transform;
        way.TweenScale(way.LocalScale, 0.25).From(Vector3.Zero).Ease(Ease.OutBack);
        way.TweenJump(from - ahead * 5, 2, 0.7).Ease(Ease.InSine).Delay(0.1).OnEnd(Roll);

        void Roll()
        {
            boulder.hitVfx.ForEach(static effect => effect.Play());
            boulder.moveVfx.ForEach(static effect => effect.Play());
            ST.AudioManager.PlaySound("BoulderHit");
            ST.CameraManager.TriggerShake(CameraShake.Medium);
            bool isSmall = false, isSkyFall = this.Alive() && owner.talents.IsTalentExists(SkyFallTalent);
            // One at once, then after about every fifth of the way.
            float nextFall = 0;
            int falls = 0;
            way.TweenPosition(from + ahead * BoulderWay, BoulderRoll).Ease(Ease.Linear).OnStep(Advance).OnEnd(End);

            void Advance(TweenStep step)
            {
                // Up and down with the land.
                if (Physics.RayCast(way.Position + Vector3.UnitY * 4, -Vector3.UnitY, out var ground, 12, LayerMask.Of(Layer.Ground, Layer.Climbable), triggers: false))
                    way.Position = ground.Point;
                if (step.Progress >= BoulderCrumbles && !isSmall)
                {
                    isSmall = true;
                    way.TweenScale(0, step.Total - step.Elapsed);
                }
                if (!isSkyFall || falls == 4 || step.Progress < nextFall)
                    return;
                nextFall = (++falls * 20 + Rng.Whole(-2, 1)) / 100f;
                Fall();
            }
        }

        void Fall()
        {
            ST.AudioManager.PlaySound("Skyfall");
            Show("SkyFall", way.Position, 3);
            this.CallAfter(
                () =>
                {
                    if (boulder.Alive())
                        StrikeArea(way.Position, SkyFallRadius, skyfallParams.power, SkyFallTalent);
                },
                0.2f);
        }

        void End()
        {
            boulder.hitVfx.ForEach(static effect => effect.StopEmitting());
            boulder.moveVfx.ForEach(static effect => effect.StopEmitting());
            boulder.Object.Destroy();
        }

        void Hit(QVActor met)
        {
            if (!this.Alive() || !met.Alive() || met.team == CharacterTeam.Player)
                return;
            float damage = Damage(parameters.power);
            if (isSplit)
                damage += ST.Percent(damage, GetTalentModifierValue("WardenBoulderSplit", IsFightingSingleTarget() ? 1 : 0));
            if (isMolten)
            {
                damage += ST.Percent(damage, GetTalentModifierValue("WardenLavaBoulder", 0));
                float seconds = GetTalentModifierValue("WardenLavaBoulder", 2);
                met.coreAbilities.DecayingDamage(
                    ST.Percent(damage, GetTalentModifierValue("WardenLavaBoulder", 1)) / (seconds * 2), seconds, 0.45f, DecayingDamageType.Fire, owner,
                    GetDamageSourceKey(parameters.talentId));
            }
            Deal(met, damage, parameters.talentId);
        }
    }
}
