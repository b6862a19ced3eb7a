namespace Game;

/// <summary>
/// Base class of the states that carry the hero: climbs and rides. He can't be steered, and his mount and weapons are put away. He is released however the state
/// ends, for example because he dies or is teleported.
/// </summary>
public abstract class CarriedState : PlayerState
{
    public override void EnterState(PlayerController player)
    {
        player.HideMount(true);
        player.HolsterWeapons(true);
        player.HoldBody(this, true);
    }

    public override void ExitState(PlayerController player)
    {
        Tweens.Stop(player.rb);
        Tweens.Stop(player.Transform);
        player.HoldBody(this, false);
        player.HolsterWeapons(false);
    }

    public sealed override void UpdateState(PlayerController player) { }

    public sealed override void FixedUpdateState(PlayerController player) { }
}
