using System.Numerics;

namespace Game;

// Shadow clones of the hero. They can also summon the colossus, which is in DoubleBladeTalents.ShadowyConstruct.cs.
public partial class DoubleBladeTalents
{
    /// <summary>Squared distance within which the clones find enemies.</summary>
    private const float CloneRange = 150;

    /// <summary>Speed of a clone in units per second.</summary>
    private const float CloneSpeed = 8.5f;

    /// <summary>Distance from which a clone leaps at its target.</summary>
    private const float CloneLeapDistance = 6;
    private const float CloneRadius = 5;

    /// <summary>Sends out shadow clones of the hero, which run at enemies and explode.</summary>
    public void ShadowClone(TalentEffectParams parameters)
    {
        for (int i = 0; i < parameters.count; i++)
            this.CallAfter(() => SendClone(parameters), i * 0.1f);
    }

    private void SendClone(TalentEffectParams parameters)
    {
        if (ST.PickRandomEnemy(owner.Transform.Position, CloneRange) is not { } enemy)
            return;
        if (!shadowyConstructActive && owner.talents.IsTalentExists(ShadowyConstructTalent) && Rng.Percent(shadowyConstructCache.chance))
            ShadowyConstruct(ShadowyConstructTalent);
        var target = enemy.Transform.Position;
        var start = ST.GetRandomPositionBehind(owner.Transform, distanceBehind: 10, lateralRange: 10, verticalRange: 0).WithY(target.Y);
        var clone = CreateObject("ShadowClone", start + Vector3.UnitY, Rotations.Look((target - start).Flat()));
        var cloneTransform = clone.Transform;
        ST.AudioManager.PlaySound("CloneAppear");
        Show("ShadowCloneAppear", start + Vector3.UnitY, 1.25);
        cloneTransform.TweenJump(start + cloneTransform.Forward * 2.75f, 1, 0.5).Ease(Ease.Linear).OnEnd(Approach);

        void Approach()
        {
            // If the target is already near, the clone leaps immediately.
            var remaining = target - cloneTransform.Position;
            float distance = MathF.Max(0, remaining.Length() - CloneLeapDistance);
            cloneTransform.TweenPosition(cloneTransform.Position + remaining.Unit() * distance, distance / CloneSpeed).Ease(Ease.Linear).OnEnd(Leap);
        }

        void Leap()
        {
            clone.Get<ZavikAnimator>()?.PlayAnim("Jump" + Rng.Whole(1, 2), isForced: true);
            cloneTransform.TweenJump(target, 1.25f, 0.8).Ease(Ease.Linear).OnEnd(Burst);
        }

        void Burst()
        {
            if (this.Alive())
                StrikeArea(cloneTransform.Position, CloneRadius, parameters.power, parameters.talentId);
            ST.AudioManager.PlaySound("CloneHit");
            Show("ShadowCloneExplosion", cloneTransform.Position + Vector3.UnitY, 4);
            clone.Destroy();
        }
    }
}
