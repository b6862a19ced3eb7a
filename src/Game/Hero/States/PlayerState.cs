namespace Game;

/// <summary>
/// Base class of the hero's movement states. Only <see cref="PlayerController.SwitchState"/> may change the state. States also call it when they end.
/// </summary>
public abstract class PlayerState
{
    public abstract void EnterState(PlayerController player);

    public abstract void ExitState(PlayerController player);

    /// <summary>Called every frame while the hero can act.</summary>
    public abstract void UpdateState(PlayerController player);

    /// <summary>Called every physics step while the game is running.</summary>
    public abstract void FixedUpdateState(PlayerController player);
}
