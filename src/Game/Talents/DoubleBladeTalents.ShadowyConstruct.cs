namespace Game;

public partial class DoubleBladeTalents
{
    private const int ShadowyConstructTalent = 93;

    /// <summary>Whether there is a shadow colossus. There can only be one.</summary>
    [NotAuthored] public bool shadowyConstructActive;

    [NotAuthored] public TalentEffectParams shadowyConstructCache;

    public void SetShadowColossusParams(TalentEffectParams parameters) => shadowyConstructCache = parameters;

    /// <summary>Summons a shadow colossus behind the hero. It attacks whenever he does and increases his armor.</summary>
    public void ShadowyConstruct(int talentId)
    {
        if (!shadowyConstructActive && ST.MasteryManager.InstantiateTalentPrefab("ShadowyConstruct", owner.Transform.Position) is { } body)
            new ShadowColossus(this, body, talentId).Appear();
    }

    /// <summary>A shadow colossus, from its appearance until it has faded out.</summary>
    private sealed class ShadowColossus(DoubleBladeTalents abilities, SceneObject body, int talentId)
    {
        private const float Alpha = 0.7f;
        private const float SmashOffset = 4.2f;
        private const float Radius = 6.5f;

        // Modifiers granted by a pet. The second one requires the first.
        private const string Infusion = "LilChainsColossusChainInfuse";
        private const string Stab = "LilChainsColossusStab";

        private readonly QVActor owner = abilities.owner;
        private readonly int armor = abilities.shadowyConstructCache.count;
        private readonly bool isInfused = abilities.IsTalentModifierExists(Infusion);
        private readonly bool stabs = abilities.IsTalentModifierExists(Infusion) && abilities.IsTalentModifierExists(Stab);
        private readonly ZavikAnimator animator = body.Get<ZavikAnimator>()!;
        private readonly ConstructAttackListener parts = body.Get<ConstructAttackListener>()!;
        private readonly Snapper snapper = new() { transform = body.Transform, matchRotate = true };
        private bool isDead;
        private bool isAttacking;

        public void Appear()
        {
            abilities.shadowyConstructActive = true;
            owner.stats.AddStat(Stat.Armor, armor);
            SetDontDestroyOnLoad(body);
            if (isInfused)
                ST.MasteryManager.InstantiateTalentPrefab(Infusion, parts.chainInfuseParent.Position, parent: parts.chainInfuseParent);
            var size = body.Transform.LocalScale;
            body.Transform.TweenScale(size, 0.5).From(size / 2);
            parts.rendererComp.OwnMaterial().TweenAlpha(Alpha, 1).From(0);
            abilities.activeSnappers.Add(snapper);
            parts.OnSmash += Smash;
            owner.OnAttackHit += Attack;
            owner.OnMove += Walk;
            owner.OnIdle += Rest;
            owner.OnDeath += DieWithOwner;
            ST.AudioManager.PlaySound("ConstructAppear");
            abilities.CallAfter(() => End(afterSeconds: 0), abilities.shadowyConstructCache.duration);
        }

        private bool IsGone()
        {
            if (body.Alive() && !isDead)
                return false;
            Unsubscribe();
            return true;
        }

        private void Unsubscribe()
        {
            owner.OnAttackHit -= Attack;
            owner.OnMove -= Walk;
            owner.OnIdle -= Rest;
            owner.OnDeath -= DieWithOwner;
        }

        private void Attack(int count)
        {
            if (IsGone())
                return;
            isAttacking = true;
            animator.animatorComponent.OrNull()?.SetFloat("AttackSpeed", abilities.AttackSpeedFactor);
            animator.PlayAnim("Smash", isSpammable: true, isUnInterruptable: true);
        }

        private void Smash()
        {
            if (IsGone())
                return;
            ST.AudioManager.PlaySound("ConstructSmash");
            ST.CameraManager.TriggerShake(CameraShake.Small);
            var position = body.Transform.Position;
            Show("ShadowyConstructSmash", position + body.Transform.Forward * SmashOffset, 4)?.Transform.LocalScale *= 1.5f;
            float damage = abilities.Damage(abilities.shadowyConstructCache.power);
            if (isInfused)
                damage = IncreaseBy(damage, abilities.GetTalentModifierValue(Infusion, 0));
            var hitActors = ST.GameplayManager.GetEnemiesInArea(position, Radius);
            DealEach(hitActors, damage);
            if (stabs)
            {
                Show("LilChainsColossusStab", position, 3, body.Transform.Rotation * Rotations.FromEuler(0, 180, 0));
                abilities.CallAfter(() => DealEach(hitActors, ST.Percent(damage, abilities.GetTalentModifierValue(Stab, 0))), 0.35f);
            }
            abilities.CallAfter(() => isAttacking = false, 0.1f);
        }

        private void DealEach(List<QVActor> hitActors, float damage)
        {
            foreach (var actor in hitActors)
                abilities.Deal(actor, damage, talentId);
        }

        private void Walk()
        {
            if (!IsGone())
                animator.PlayAnim("Walk");
        }

        private void Rest()
        {
            if (body.Alive() && !isDead && !isAttacking)
                animator.PlayAnim("Idle");
        }

        private void DieWithOwner()
        {
            if (IsGone())
                return;
            animator.PlayAnim("Death", isUnInterruptable: true, isForced: true);
            End(afterSeconds: 1);
        }

        private void End(float afterSeconds)
        {
            if (IsGone())
                return;
            isDead = true;
            abilities.activeSnappers.Remove(snapper);
            Unsubscribe();
            abilities.CallAfter(() => Fade(isStanding: afterSeconds == 0), afterSeconds);
        }

        private void Fade(bool isStanding)
        {
            owner.stats.RemoveStat(Stat.Armor, armor);
            abilities.shadowyConstructActive = false;
            if (!body.Alive())
                return;
            if (isStanding)
                animator.PlayAnim("Spawn", isUnInterruptable: true, isForced: true);
            parts.rendererComp.OwnMaterial().TweenAlpha(0, 1);
            parts.vfx.StopEmitting();
            body.Destroy(1.1);
        }
    }
}
