using System.Numerics;

namespace Game;

// Shadows of the hero, and the colossus that they call.
public partial class TalentAbilities
{
    private const int ShadowyConstructTalent = 93;

    /// <summary>Squared.</summary>
    private const float CloneRange = 150;

    /// <summary>Units a second, and how far before its victim it leaps.</summary>
    private const float CloneSpeed = 8.5f;

    private const float CloneLeap = 6;
    private const float CloneRadius = 5;

    private const float ConstructAlpha = 0.7f;
    private const float ConstructReach = 4.2f;
    private const float ConstructRadius = 6.5f;

    /// <summary>There is one at most.</summary>
    [NotAuthored] public bool shadowyConstructActive;

    /// <summary>Shadows of the hero run at enemies and burst.</summary>
    public void ShadowClone(TalentEffectParams parameters)
    {
        for (int i = 0; i < parameters.count; i++)
            this.CallAfter(() => SendClone(parameters), i * 0.1f);
    }

    /// <summary>A colossus stands behind the hero, smashes when he strikes, and lends him armour.</summary>
    public void ShadowyConstruct(int talentId)
    {
        if (shadowyConstructActive || ST.MasteryManager.InstantiateTalentPrefab("ShadowyConstruct", owner.Transform.Position) is not { } construct)
            return;
        shadowyConstructActive = true;
        int armor = shadowyConstructCache.count;
        owner.stats.AddStat(Stat.Armor, armor);
        // Gifts of a pet, the second on top of the first.
        bool isInfused = IsTalentModifierExists("LilChainsColossusChainInfuse"), stabs = isInfused && IsTalentModifierExists("LilChainsColossusStab");
        bool isDead = false, isAttacking = false;
        SetDontDestroyOnLoad(construct);
        var body = construct.Get<ZavikAnimator>()!;
        var listener = construct.Get<ConstructAttackListener>()!;
        if (isInfused)
            ST.MasteryManager.InstantiateTalentPrefab("LilChainsColossusChainInfuse", listener.chainInfuseParent.Position, parent: listener.chainInfuseParent);

        var size = construct.Transform.LocalScale;
        construct.Transform.TweenScale(size, 0.5).From(size / 2);
        var snapper = new Snapper { transform = construct.Transform, matchRotate = true };
        activeSnappers.Add(snapper);
        var skin = listener.rendererComp.OwnMaterial();
        skin.TweenAlpha(ConstructAlpha, 1).From(0);

        listener.OnSmash += Smash;
        owner.OnAttackHit += Attack;
        owner.OnMove += Move;
        owner.OnIdle += Rest;
        owner.OnDeath += DieWithOwner;
        ST.AudioManager.PlaySound("ConstructAppear");
        this.CallAfter(() => End(0), shadowyConstructCache.duration);

        bool IsGone()
        {
            if (construct.Alive() && !isDead)
                return false;
            StopListening();
            return true;
        }

        void StopListening()
        {
            owner.OnAttackHit -= Attack;
            owner.OnMove -= Move;
            owner.OnIdle -= Rest;
            owner.OnDeath -= DieWithOwner;
        }

        void Attack(int count)
        {
            if (IsGone())
                return;
            isAttacking = true;
            body.animatorComponent.OrNull()?.SetFloat("AttackSpeed", AttackPace);
            body.PlayAnim("Smash", isSpammable: true, isUnInterruptable: true);
        }

        void Smash()
        {
            if (IsGone())
                return;
            ST.AudioManager.PlaySound("ConstructSmash");
            ST.CameraManager.TriggerShake(CameraShake.Small);
            var place = construct.Transform.Position;
            Show("ShadowyConstructSmash", place + construct.Transform.Forward * ConstructReach, 4)?.Transform.LocalScale *= 1.5f;
            float damage = Damage(shadowyConstructCache.power);
            if (isInfused)
                damage += ST.Percent(damage, GetTalentModifierValue("LilChainsColossusChainInfuse", 0));
            if (stabs)
                Show("LilChainsColossusStab", place, 3, construct.Transform.Rotation * Rotations.FromEuler(0, 180, 0));
            foreach (var struck in ST.GameplayManager.GetEnemiesInArea(place, ConstructRadius))
            {
                Deal(struck, damage, talentId);
                if (stabs)
                    this.CallAfter(() => Deal(struck, ST.Percent(damage, GetTalentModifierValue("LilChainsColossusStab", 0)), talentId), 0.35f);
            }
            this.CallAfter(() => isAttacking = false, 0.1f);
        }

        void Move()
        {
            if (!IsGone())
                body.PlayAnim("Walk");
        }

        void Rest()
        {
            if (construct.Alive() && !isDead && !isAttacking)
                body.PlayAnim("Idle");
        }

        void DieWithOwner()
        {
            if (IsGone())
                return;
            body.PlayAnim("Death", isUnInterruptable: true, isForced: true);
            End(1);
        }

        void End(float delay)
        {
            if (IsGone())
                return;
            isDead = true;
            activeSnappers.Remove(snapper);
            StopListening();
            this.CallAfter(
                () =>
                {
                    owner.stats.RemoveStat(Stat.Armor, armor);
                    shadowyConstructActive = false;
                    if (!construct.Alive())
                        return;
                    if (delay == 0)
                        body.PlayAnim("Spawn", isUnInterruptable: true, isForced: true);
                    skin.TweenAlpha(0, 1);
                    listener.vfx.StopEmitting();
                    construct.Destroy(1.1);
                },
                delay);
        }
    }

    private void SendClone(TalentEffectParams parameters)
    {
        if (ST.PickRandomEnemy(owner.Transform.Position, CloneRange) is not { } enemy)
            return;
        if (!shadowyConstructActive && owner.talents.IsTalentExists(ShadowyConstructTalent) && Passes(shadowyConstructCache.chance))
            ShadowyConstruct(ShadowyConstructTalent);
        var target = enemy.Transform.Position;
        var start = ST.GetRandomPositionBehind(owner.Transform, 10, 10, 0).WithY(target.Y);
        var clone = Make("ShadowClone", start + Vector3.UnitY, Rotations.Look((target - start).Flat()));
        var way = clone.Transform;
        ST.AudioManager.PlaySound("CloneAppear");
        Show("ShadowCloneAppear", start + Vector3.UnitY, 1.25);
        way.TweenJump(start + way.Forward * 2.75f, 1, 0.5).Ease(Ease.Linear).OnEnd(Approach);

        void Approach()
        {
            // Whoever is near already is leapt at from here.
            var left = target - way.Position;
            float distance = MathF.Max(0, left.Length() - CloneLeap);
            way.TweenPosition(way.Position + left.Unit() * distance, distance / CloneSpeed).Ease(Ease.Linear).OnEnd(Leap);
        }

        void Leap()
        {
            clone.Get<ZavikAnimator>()?.PlayAnim("Jump" + Rng.Whole(1, 2), isForced: true);
            way.TweenJump(target, 1.25f, 0.8).Ease(Ease.Linear).OnEnd(Burst);
        }

        void Burst()
        {
            if (this.Alive())
                StrikeArea(way.Position, CloneRadius, parameters.power, parameters.talentId);
            ST.AudioManager.PlaySound("CloneHit");
            Show("ShadowCloneExplosion", way.Position + Vector3.UnitY, 4);
            clone.Destroy();
        }
    }
}
