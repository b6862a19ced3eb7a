namespace Game;

/// <summary>Weapon masteries, their levels and talent points.</summary>
public partial class MasteryManager : Component
{
    /// <summary>The mastery of the worn weapon.</summary>
    [NotAuthored] public WeaponMasteryType activeMasteryCache;

    /// <summary>The active talents or their levels have changed.</summary>
    public event Action? OnActiveTalentsUpdate;

    /// <summary>Experience gained, all multipliers included.</summary>
    public event Action<float>? OnMasteryGainXp;

    protected override void Created() => RootManager.masteryManager = this;

    /// <summary>Whether the game still has a talent; saves can name former ones.</summary>
    [NotBuilt]
    public bool IsTalentExists(int id)
    {
        NotBuilt.Report();
        return true;
    }

    /// <summary>The worn weapon's mastery becomes the active one.</summary>
    [NotBuilt]
    public void SetActiveMasteryType(WeaponMasteryType type)
    {
        NotBuilt.Report();
        activeMasteryCache = type;
    }

    /// <summary>Applies the learned talents anew a moment later, once for all requests.</summary>
    [NotBuilt]
    public void ScheduleTalentUpdate() => NotBuilt.Report();

    [NotBuilt]
    public Sprite? GetTalentIcon(int id)
    {
        NotBuilt.Report();
        return null;
    }

    [NotBuilt]
    public string GetTalentName(int id)
    {
        NotBuilt.Report();
        return "";
    }
}
