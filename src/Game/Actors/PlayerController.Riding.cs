namespace Game;

public partial class PlayerController
{
    /// <summary>Loads a mount and seats the hero on it.</summary>
    [NotBuilt]
    public void MountUp(MountType mountType) => NotBuilt.Report();

    [NotBuilt]
    public void Dismount() => NotBuilt.Report();

    /// <param name="active">True puts the mount away.</param>
    [NotBuilt]
    public void HideMount(bool active, bool setPlayerAnimation, bool byChoice) => NotBuilt.Report();

    /// <summary>The player's own wish, which is saved.</summary>
    [NotBuilt]
    public void HideMountByChoice(bool active) => NotBuilt.Report();

    [NotBuilt]
    public void ApplyMountMovementSpeedBonus(bool apply, float speed) => NotBuilt.Report();
}
