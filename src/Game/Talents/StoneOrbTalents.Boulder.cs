using System.Numerics;

namespace Game;

public partial class StoneOrbTalents
{
    private const int SkyFallTalent = 160;

    [NotAuthored] public TalentEffectParams skyfallParams;

    public void SkyFall(TalentEffectParams parameters) => skyfallParams = parameters;

    /// <summary>
    /// Drops a boulder behind the owner that rolls past him and through his enemies. Another talent makes rocks fall on it as it rolls. A pet can split
    /// the boulder, which increases its damage, and make it molten.
    /// </summary>
    public void Boulder(TalentEffectParams parameters)
    {
        var start = owner.Transform.Position - Forward * 8 + Vector3.UnitY * 4;
        ST.Puff(start, 2);
        string template = IsTalentModifierExists(RollingBoulder.Split) ? "BoulderShattered" : "Boulder";
        if (ST.MasteryManager.InstantiateTalentPrefab(template, start, Rotations.Look(Forward))?.Get<BoulderController>() is { } boulder)
            new RollingBoulder(this, boulder, parameters).Drop();
    }

    private sealed class RollingBoulder(StoneOrbTalents abilities, BoulderController boulder, TalentEffectParams parameters)
    {
        private const float RollSeconds = 3;
        private const float RollDistance = 25;

        /// <summary>Fraction (0 to 1) of the distance after which the boulder starts to shrink.</summary>
        private const float ShrinkStart = 0.75f;

        /// <summary>Number of rocks that fall on the boulder.</summary>
        private const int RockCount = 4;

        /// <summary>Radius within which a rock damages enemies.</summary>
        private const float RockRadius = 3.7f;

        // Modifiers granted by a pet. The second one requires the first.
        public const string Split = "WardenBoulderSplit";
        private const string Lava = "WardenLavaBoulder";

        private static readonly LayerMask ground = LayerMask.Of(Layer.Ground, Layer.Climbable);

        private readonly QVActor owner = abilities.owner;
        private readonly Vector3 from = abilities.owner.Transform.Position;
        private readonly Vector3 direction = abilities.Forward;
        private readonly bool isSplit = abilities.IsTalentModifierExists(Split);
        private readonly bool isMolten = abilities.IsTalentModifierExists(Split) && abilities.IsTalentModifierExists(Lava);
        private readonly Transform body = boulder.Transform;
        private bool isShrinking;
        private bool hasRocks;
        private int fallenRocks;

        /// <summary>
        /// Fraction (0 to 1) of the distance after which the next rock falls. The first one falls immediately, the others at intervals of about 0.2.
        /// </summary>
        private float nextRock;

        public void Drop()
        {
            SetDontDestroyOnLoad(boulder.Object);
            boulder.OnTriggerEntered += Hit;
            if (isMolten)
                boulder.SetMolten();
            ST.AudioManager.PlaySound("BoulderSpawn");
            body.TweenScale(body.LocalScale, 0.25).From(Vector3.Zero).Ease(Ease.OutBack);
            body.TweenJump(from - direction * 5, 2, 0.7).Ease(Ease.InSine).Delay(0.1).OnEnd(Roll);
        }

        private void Roll()
        {
            boulder.hitVfx.ForEach(static effect => effect.Play());
            boulder.moveVfx.ForEach(static effect => effect.Play());
            ST.AudioManager.PlaySound("BoulderHit");
            ST.CameraManager.TriggerShake(CameraShake.Medium);
            hasRocks = abilities.Alive() && owner.talents.IsTalentExists(SkyFallTalent);
            body.TweenPosition(from + direction * RollDistance, RollSeconds).Ease(Ease.Linear).OnStep(Advance).OnEnd(End);
        }

        private void Advance(TweenStep step)
        {
            // Follow the height of the ground.
            if (Physics.RayCast(body.Position + Vector3.UnitY * 4, -Vector3.UnitY, out var groundHit, 12, ground, triggers: false))
                body.Position = groundHit.Point;
            if (step.Progress >= ShrinkStart && !isShrinking)
            {
                isShrinking = true;
                body.TweenScale(0, step.Total - step.Elapsed);
            }
            if (!hasRocks || fallenRocks == RockCount || step.Progress < nextRock)
                return;
            nextRock = (++fallenRocks * 20 + Rng.Whole(-2, 1)) / 100f;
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

        private void Hit(QVActor actor)
        {
            if (!abilities.Alive() || !actor.Alive() || actor.team == CharacterTeam.Player)
                return;
            float damage = abilities.Damage(parameters.power);
            if (isSplit)
                damage = IncreaseBy(damage, abilities.GetTalentModifierValue(Split, abilities.IsFightingSingleTarget() ? 1 : 0));
            if (isMolten)
            {
                damage = IncreaseBy(damage, abilities.GetTalentModifierValue(Lava, 0));
                Burn(actor, damage);
            }
            abilities.Deal(actor, damage, parameters.talentId);
        }

        private void Burn(QVActor actor, float damage)
        {
            float seconds = abilities.GetTalentModifierValue(Lava, 2);
            actor.coreAbilities.DecayingDamage(
                ST.Percent(damage, abilities.GetTalentModifierValue(Lava, 1)) / (seconds * 2), seconds, 0.45f, DecayingDamageType.Fire, owner,
                GetDamageSourceKey(parameters.talentId));
        }
    }
}
