using System.Numerics;

namespace Game;

/// <summary>Hurts the hero for as long as he is inside.</summary>
public partial class EnvironmentalDamager : Component
{
    /// <summary>Share of his full health.</summary>
    public float hpPercentage = 0.1f;
    public float damageInterval = 0.5f;
    [NotAuthored] public bool damageOnCooldown;

    protected override void TriggerStayed(Collider other)
    {
        if (damageOnCooldown || other.Get<PlayerController>() is not { } hero)
            return;
        hero.TakeEnvironmentalDamage(hpPercentage);
        damageOnCooldown = true;
        this.CallAfter(() => damageOnCooldown = false, damageInterval);
    }
}

/// <summary>Wind along its z.</summary>
public partial class ForceFieldController : Component
{
    private const float Push = 20;

    protected override void TriggerStayed(Collider other)
    {
        if (other.Get<PlayerController>() is { CanOperate: true, rb: { } body })
            body.Accelerate(Transform.Forward * Push);
    }
}

/// <summary>No place for the book of places.</summary>
public partial class UnmarkableAreaController : Component
{
    protected override void TriggerEntered(Collider other) => Mark(other, true);

    protected override void TriggerStayed(Collider other) => Mark(other, true);

    protected override void TriggerLeft(Collider other) => Mark(other, false);

    protected override void Deactivated() => ST.Hero?.cantMarkThisArea = false;

    private static void Mark(Collider other, bool isForbidden)
    {
        if (other.Object.Tag == "Player")
            ST.GameplayManager.player.cantMarkThisArea = isForbidden;
    }
}
