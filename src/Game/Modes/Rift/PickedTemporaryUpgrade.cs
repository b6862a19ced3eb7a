namespace Game;

/// <summary>The icon of an upgrade, with its level.</summary>
public class PickedTemporaryUpgrade : Component
{
    /// <summary>Outline whose color distinguishes abilities from stat upgrades.</summary>
    public Image outline = null!;
    public Image icon = null!;
    public Label level = null!;

    [NotAuthored] public EternalRiftTemporaryUpgrade temporaryUpgrade;
    [NotAuthored] public EternalRiftTemporaryUpgradeType temporaryUpgradeType;
    [NotAuthored] public int upgradeLevel;

    public void Show(EternalRiftTemporaryUpgrade upgrade)
    {
        var upgrades = ST.GameplayManager.eternalRiftController.temporaryAbilityController;
        (temporaryUpgrade, temporaryUpgradeType) = (upgrade, upgrades.GetTemporaryUpgradeType(upgrade));
        (icon.Sprite, outline.Color) = (upgrades.GetTemporaryUpgradeIcon(upgrade), upgrades.GetTemporaryUpgradeTypeColor(upgrade));
    }
}
