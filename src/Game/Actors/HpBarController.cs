namespace Game;

/// <summary>The bar above an actor.</summary>
public partial class HpBarController : Component
{
    [NotAuthored] public Transform? ownerTransform;

    /// <summary>Height above the owner's place.</summary>
    [NotAuthored] public float upOffset;

    [NotAuthored] public int level;

    /// <summary>Stays at full health: the hero's bar.</summary>
    [NotAuthored] public bool ignoreFullHpHide;

    /// <summary>Without the number.</summary>
    [NotAuthored] public bool ignoreText;

    /// <summary>Switched off from outside.</summary>
    [NotAuthored] public bool hidden;

    /// <summary>The colour follows the share of health.</summary>
    [NotAuthored] public bool forPlayer;

    [NotBuilt]
    public void UpdateHpBar(float currentHp, float maxHp) => NotBuilt.Report();

    [NotBuilt]
    public void SetLevelText(int level) => NotBuilt.Report();

    [NotBuilt]
    public void SetBossIndicator(bool isBoss) => NotBuilt.Report();

    /// <summary>Puts the bar above its owner.</summary>
    [NotBuilt]
    public void SetPos() => NotBuilt.Report();

    /// <summary>Colours the level by how it compares with the hero's.</summary>
    [NotBuilt]
    public void UpdateDifficultyColor(int playerLevel) => NotBuilt.Report();
}
