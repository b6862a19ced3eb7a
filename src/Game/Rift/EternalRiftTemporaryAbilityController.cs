namespace Game;

/// <summary>The upgrades that a hero chooses during a run of the rift.</summary>
[NotBuilt]
public partial class EternalRiftTemporaryAbilityController : Component
{
    /// <summary>Of stat upgrades the stat's name.</summary>
    [NotBuilt]
    public string GetTemporaryUpgradeName(EternalRiftTemporaryUpgrade upgrade)
    {
        NotBuilt.Report();
        return ST.GetLocalizedString(LocalizationTable.RiftUpgrades, $"er_temp_upg_{upgrade}_Name");
    }
}

/// <summary>What one of them is.</summary>
[NotBuilt]
public partial class ERTemporaryAbilityData : DataAsset
{
    public Sprite? icon;
}
