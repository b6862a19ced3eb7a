using System.Numerics;

namespace Game;

// Shadows of the hero. They can call a colossus: see ShadowyConstruct.
public partial class DoubleBladeTalents
{
    /// <summary>Squared.</summary>
    private const float CloneRange = 150;

    /// <summary>Units a second, and how far before its victim it leaps.</summary>
    private const float CloneSpeed = 8.5f;

    private const float CloneLeap = 6;
    private const float CloneRadius = 5;

    /// <summary>Shadows of the hero run at enemies and burst.</summary>
    public void ShadowClone(TalentEffectParams parameters)
    {
        for (int i = 0; i < parameters.count; i++)
            this.CallAfter(() => SendClone(parameters), i * 0.1f);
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
