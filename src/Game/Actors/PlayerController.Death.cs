namespace Game;

public partial class PlayerController
{
    /// <summary>Death by water, depth and their like.</summary>
    [NotBuilt]
    public void EnvironmentalDeath(string reason) => NotBuilt.Report();

    /// <summary>Brings the hero back as the game mode asks.</summary>
    [NotBuilt]
    public void Revive(bool withLoading, bool respawnAtCheckPoint, bool reviveInEternalRift, bool reviveInLabyrinth, bool reviveInBossTower) =>
        NotBuilt.Report();

    [NotBuilt]
    public void RevivePlayer(bool respawnAtCheckPoint, bool enableResImmunity, bool ignoreMusic) => NotBuilt.Report();

    [NotBuilt]
    public void EnableResImmunity() => NotBuilt.Report();
}
