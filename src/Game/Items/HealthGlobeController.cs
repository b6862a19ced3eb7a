using System.Numerics;

namespace Game;

/// <summary>A health globe on the ground. Heals the hero when he touches it, but stays there while he is at full health.</summary>
public class HealthGlobeController : Component
{
    private const float HealedPercent = 20;
    private const float PickUpDelay = 1;

    /// <summary>Key of the tutorial about health globes, which is shown once.</summary>
    private const string TutorialKey = "HealthGlobeTutorial";

    // The tutorial is shown when the hero's health is below this percentage and he is within this distance of a globe.
    private const float TutorialHealthPercent = 70, TutorialDistance = 8;

    [NotAuthored] public bool canBePicked;

    protected override void FirstFrame() => this.CallAfter(() => canBePicked = true, PickUpDelay);

    protected override void Frame()
    {
        if (!canBePicked
        || ST.Hero is not { CanOperate: true, disabledByTutorial: false, notificationActive: false, CurrentHealthPercent: < TutorialHealthPercent } hero
            || Vector3.DistanceSquared(hero.Transform.Position, Transform.Position) > TutorialDistance * TutorialDistance
            || ST.TutorialManager.OrNull() is not { } tutorials || tutorials.IsTutorialCompleted(TutorialKey))
            return;
        tutorials.MarkAsCompleteTutorial(TutorialKey);
        // Show the text next to the globe. Next to the hero, damage numbers would cover it.
        hero.NotificationWithDelay(ST.GetLocalizedString(LocalizationTable.Tutorial, "tutorial_health_globe"), beside: Transform);
    }

    protected override void TriggerEntered(Collider other) => TryPickUp(other);

    // The hero may already be touching the globe when it becomes available or when he loses health.
    protected override void TriggerStayed(Collider other) => TryPickUp(other);

    private void TryPickUp(Collider other)
    {
        if (!canBePicked || !other.Object.IsHero() || other.Get<CoreAbilities>() is not { } hero
            || hero.owner is not { IsDead: false, CurrentHealthPercent: < 100 })
            return;
        canBePicked = false;
        hero.HealPercentage(HealedPercent, shouldVfx: true, shouldSfx: true);
        ST.ContentManager.InstantiatePrefabNonAsync("HealthGlobe_PickedVfx", Transform.Position + Vector3.UnitY * 1.5f)?.Destroy(3);
        Object.Destroy();
    }
}
