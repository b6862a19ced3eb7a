using System.Numerics;

namespace Game;

/// <summary>Heals the wounded hero who touches it; waits for him otherwise.</summary>
public partial class HealthGlobeController : Component
{
    private const float Healing = 20;
    private const float PickableAfter = 1;

    /// <summary>Said once, to the first hero who is left with so many percent of his health and has one so near.</summary>
    private const string Lesson = "HealthGlobeTutorial";
    private const float Wounded = 70, InSight = 8;

    [NotAuthored] public bool canBePicked;

    protected override void Started() => this.CallAfter(() => canBePicked = true, PickableAfter);

    protected override void Frame()
    {
        if (!canBePicked || ST.Hero is not { CanOperate: true, disabledByTutorial: false, notificationActive: false, CurrentHealthPercent: < Wounded } hero
            || Vector3.DistanceSquared(hero.Transform.Position, Transform.Position) > InSight * InSight
            || ST.TutorialManager.OrNull() is not { } lessons || lessons.IsTutorialCompleted(Lesson))
            return;
        lessons.MarkAsCompleteTutorial(Lesson);
        // On himself the numbers of the blows would cover it.
        hero.NotificationWithDelay(ST.GetLocalizedString(LocalizationTable.Tutorial, "tutorial_health_globe"), beside: Transform);
    }

    protected override void TriggerEntered(Collider other) => Touch(other);

    // Who stands in it when it becomes ripe, or is wounded then, need not go out first.
    protected override void TriggerStayed(Collider other) => Touch(other);

    private void Touch(Collider other)
    {
        if (!canBePicked || !other.Object.IsHero() || other.Get<CoreAbilities>() is not { } hero
            || hero.owner is not { IsDead: false, CurrentHealthPercent: < 100 })
            return;
        canBePicked = false;
        hero.HealPercentage(Healing, true, true);
        ST.ContentManager.InstantiatePrefabNonAsync("HealthGlobe_PickedVfx", Transform.Position + Vector3.UnitY * 1.5f)?.Destroy(3);
        Object.Destroy();
    }
}
