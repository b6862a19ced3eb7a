namespace Game;

/// <summary>The rift's part of the header: level, wave, picked upgrades.</summary>
[NotBuilt]
public partial class EternalRiftLevelBarController : Component
{
    /// <summary>In the order in which they are shown.</summary>
    [NotAuthored] public List<PickedTemporaryUpgrade> pickedTemporaryUpgrades = [];
}

/// <summary>An icon of an upgrade that holds for this run.</summary>
[NotBuilt]
public partial class PickedTemporaryUpgrade : Component;
