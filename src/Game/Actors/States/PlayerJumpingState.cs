namespace Game;

/// <summary>Carries the hero over a drop.</summary>
[NotBuilt]
public sealed partial class PlayerJumpingState : PlayerState
{
    /// <summary>Right after take-off no landing is looked for.</summary>
    public bool justJumped;

    /// <summary>Lands on his feet.</summary>
    public bool ignoreRoll;

    public bool isJumping;

    /// <summary>Into water.</summary>
    public bool isDiving;

    public override void EnterState(PlayerController player) => NotBuilt.Report();

    public override void ExitState(PlayerController player) => NotBuilt.Report();

    public override void UpdateState(PlayerController player) => NotBuilt.Report();

    public override void FixedUpdateState(PlayerController player) => NotBuilt.Report();
}
