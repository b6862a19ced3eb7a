namespace Game;

/// <summary>Swims, and suffers in lava and ice water.</summary>
[NotBuilt]
public sealed partial class PlayerSwimState : PlayerState
{
    public override void EnterState(PlayerController player) => NotBuilt.Report();

    public override void ExitState(PlayerController player) => NotBuilt.Report();

    public override void UpdateState(PlayerController player) => NotBuilt.Report();

    public override void FixedUpdateState(PlayerController player) => NotBuilt.Report();
}
