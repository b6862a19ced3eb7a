namespace Game;

/// <summary>Rolls off a high landing.</summary>
[NotBuilt]
public sealed partial class PlayerRollState : PlayerState
{
    public override void EnterState(PlayerController player) => NotBuilt.Report();

    public override void ExitState(PlayerController player) => NotBuilt.Report();

    public override void UpdateState(PlayerController player) => NotBuilt.Report();

    public override void FixedUpdateState(PlayerController player) => NotBuilt.Report();
}
