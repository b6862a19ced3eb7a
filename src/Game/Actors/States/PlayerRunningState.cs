namespace Game;

/// <summary>Runs as the stick says.</summary>
[NotBuilt]
public sealed partial class PlayerRunningState : PlayerState
{
    public override void EnterState(PlayerController player) => NotBuilt.Report();

    public override void ExitState(PlayerController player) => NotBuilt.Report();

    public override void UpdateState(PlayerController player) => NotBuilt.Report();

    public override void FixedUpdateState(PlayerController player) => NotBuilt.Report();
}
