namespace Game;

/// <summary>Rides a cart.</summary>
[NotBuilt]
public sealed partial class PlayerCartRailState : PlayerState
{
    public override void EnterState(PlayerController player) => NotBuilt.Report();

    public override void ExitState(PlayerController player) => NotBuilt.Report();

    public override void UpdateState(PlayerController player) => NotBuilt.Report();

    public override void FixedUpdateState(PlayerController player) => NotBuilt.Report();
}
