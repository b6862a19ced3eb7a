namespace Game;

/// <summary>Slides down a rope.</summary>
[NotBuilt]
public sealed partial class PlayerRopeSlidingState : PlayerState
{
    public override void EnterState(PlayerController player) => NotBuilt.Report();

    public override void ExitState(PlayerController player) => NotBuilt.Report();

    public override void UpdateState(PlayerController player) => NotBuilt.Report();

    public override void FixedUpdateState(PlayerController player) => NotBuilt.Report();
}
