using System.Numerics;

namespace Game;

public partial class StoneOrbTalents
{
    private const int SkyFallTalent = 160;

    [NotAuthored] public TalentEffectParams skyfallParams;

    public void SkyFall(TalentEffectParams parameters) => skyfallParams = parameters;

    /// <summary>
    /// A boulder drops behind the owner and rolls past him through his enemies; for some rocks fall on it on its way. A pet splits it, which adds
    /// to its damage, and then melts it.
    /// </summary>
    public void Boulder(TalentEffectParams parameters)
    {
        var start = owner.Transform.Position - Forward * 8 + Vector3.UnitY * 4;
        if (ST.ContentManager.InstantiatePrefabNonAsync("EnemyDeathPoof", start) is { } poof)
        {
            poof.Transform.LocalScale *= 2;
            poof.Destroy(2);
        }
        string template = IsTalentModifierExists(RollingBoulder.Split) ? "BoulderShattered" : "Boulder";
        if (ST.MasteryManager.InstantiateTalentPrefab(template, start, Rotations.Look(Forward))?.Get<BoulderController>() is { } boulder)
            new RollingBoulder(this, boulder, parameters).Drop();
    }

    private sealed class RollingBoulder(StoneOrbTalents abilities, BoulderController boulder, TalentEffectParams parameters)
    {
        private const float RollSeconds = 3;
        private const float Way = 25;

        /// <summary>Part of the roll from which it crumbles.</summary>
        private const float CrumblesAt = 0.75f;

        /// <summary>Rocks that fall on it in one roll, and how far each strikes.</summary>
        private const int Rocks = 4;

        private const float RockRadius = 3.7f;

        // What a pet makes of it, the second on top of the first.
        public const string Split = "WardenBoulderSplit";
        private const string Lava = "WardenLavaBoulder";

        private static readonly LayerMask ground = LayerMask.Of(Layer.Ground, Layer.Climbable);

        private readonly QVActor owner = abilities.owner;
        private readonly Vector3 from = abilities.owner.Transform.Position;
        private readonly Vector3 ahead = abilities.Forward;
        private readonly bool isSplit = abilities.IsTalentModifierExists(Split);
        private readonly bool isMolten = abilities.IsTalentModifierExists(Split) && abilities.IsTalentModifierExists(Lava);
        private readonly Transform body = boulder.Transform;
        private bool isCrumbling;
        private bool callsRocks;
        private int fallen;

        /// <summary>Part of the roll at which the next rock falls: one at once, then after about every fifth of the way.</summary>
        private float nextRock;

        public void Drop()
        {
            SetDontDestroyOnLoad(boulder.Object);
            boulder.OnTriggerEntered += Hit;
            if (isMolten)
                boulder.SetMolten();
            ST.AudioManager.PlaySound("BoulderSpawn");
            body.TweenScale(body.LocalScale, 0.25).From(Vector3.Zero).Ease(Ease.OutBack);
            body.TweenJump(from - ahead * 5, 2, 0.7).Ease(Ease.InSine).Delay(0.1).OnEnd(Roll);
        }

        private void Roll()
        {
            boulder.hitVfx.ForEach(static effect => effect.Play());
            boulder.moveVfx.ForEach(static effect => effect.Play());
            ST.AudioManager.PlaySound("BoulderHit");
            ST.CameraManager.TriggerShake(CameraShake.Medium);
            callsRocks = abilities.Alive() && owner.talents.IsTalentExists(SkyFallTalent);
            body.TweenPosition(from + ahead * Way, RollSeconds).Ease(Ease.Linear).OnStep(Advance).OnEnd(End);
        }

        private void Advance(TweenStep step)
        {
            // Up and down with the land.
            if (Physics.RayCast(body.Position + Vector3.UnitY * 4, -Vector3.UnitY, out var land, 12, ground, triggers: false))
                body.Position = land.Point;
            if (step.Progress >= CrumblesAt && !isCrumbling)
            {
                isCrumbling = true;
                body.TweenScale(0, step.Total - step.Elapsed);
            }
            if (!callsRocks || fallen == Rocks || step.Progress < nextRock)
                return;
            nextRock = (++fallen * 20 + Rng.Whole(-2, 1)) / 100f;
            ST.AudioManager.PlaySound("Skyfall");
            Show("SkyFall", body.Position, 3);
            abilities.CallAfter(LandRock, 0.2f);
        }

        private void LandRock()
        {
            if (boulder.Alive())
                abilities.StrikeArea(body.Position, RockRadius, abilities.skyfallParams.power, SkyFallTalent);
        }

        private void End()
        {
            boulder.hitVfx.ForEach(static effect => effect.StopEmitting());
            boulder.moveVfx.ForEach(static effect => effect.StopEmitting());
            boulder.Object.Destroy();
        }

        private void Hit(QVActor met)
        {
            if (!abilities.Alive() || !met.Alive() || met.team == CharacterTeam.Player)
                return;
            float damage = abilities.Damage(parameters.power);
            if (isSplit)
                damage = Raised(damage, abilities.GetTalentModifierValue(Split, abilities.IsFightingSingleTarget() ? 1 : 0));
            if (isMolten)
            {
                damage = Raised(damage, abilities.GetTalentModifierValue(Lava, 0));
                Burn(met, damage);
            }
            abilities.Deal(met, damage, parameters.talentId);
        }

        private void Burn(QVActor met, float damage)
        {
            float seconds = abilities.GetTalentModifierValue(Lava, 2);
            met.coreAbilities.DecayingDamage(
                ST.Percent(damage, abilities.GetTalentModifierValue(Lava, 1)) / (seconds * 2), seconds, 0.45f, DecayingDamageType.Fire, owner,
                GetDamageSourceKey(parameters.talentId));
        }
    }
}
