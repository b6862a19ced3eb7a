namespace Game;

/// <summary>A weapon in the hand.</summary>
[NotBuilt]
public partial class QVWeapon : QVItem
{
}
