namespace Game;

/// <summary>A way to move. The hero's controller alone switches; a state ends itself by asking it for the next one.</summary>
public abstract class PlayerState
{
    public abstract void EnterState(PlayerController player);

    public abstract void ExitState(PlayerController player);

    /// <summary>Every frame while the hero can act.</summary>
    public abstract void UpdateState(PlayerController player);

    /// <summary>Every fixed step.</summary>
    public abstract void FixedUpdateState(PlayerController player);
}
