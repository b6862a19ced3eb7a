using System.Numerics;

namespace Game;

/// <summary>Heals the wounded hero who touches it; waits for him otherwise.</summary>
public partial class HealthGlobeController : Component
{
    private const float Healing = 20;
    private const float PickableAfter = 1;

    [NotAuthored] public bool canBePicked;

    protected override void Started() => this.CallAfter(() => canBePicked = true, PickableAfter);

    protected override void TriggerEntered(Collider other) => Touch(other);

    // Who stands in it when it becomes ripe, or is wounded then, need not go out first.
    protected override void TriggerStayed(Collider other) => Touch(other);

    private void Touch(Collider other)
    {
        if (!canBePicked || other.Object.Tag != "Player" || other.Get<CoreAbilities>() is not { } hero
            || hero.owner is not { CurrentHealthPercent: < 100 })
            return;
        canBePicked = false;
        hero.HealPercentage(Healing, true, true);
        ST.ContentManager.InstantiatePrefabNonAsync("HealthGlobe_PickedVfx", Transform.Position + Vector3.UnitY * 1.5f)?.Destroy(3);
        Object.Destroy();
    }
}
