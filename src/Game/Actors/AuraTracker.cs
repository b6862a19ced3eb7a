namespace Game;

/// <summary>Panel of buffs and cooldowns.</summary>
[NotBuilt]
public partial class AuraTracker : Component
{
    /// <summary>Adds an entry or refreshes it.</summary>
    /// <param name="key">Names the source and gives picture and title: "Talent_12", "Item_74".</param>
    /// <param name="duration">Seconds; 0 has no countdown.</param>
    /// <param name="index">Tells several entries of one source apart.</param>
    [NotBuilt]
    public void AddAuraTracker(
        AuraType auraType, string key, int stacks = 0, float duration = 0, string suffixTextAddition = "", int? index = null, string titleOverride = "",
        bool inRealTime = false) =>
        NotBuilt.Report();

    [NotBuilt]
    public void RemoveAuraTracker(string key, int? index = null) => NotBuilt.Report();

    [NotBuilt]
    public void UpdateStacks(string key, int stacks, int? index = null) => NotBuilt.Report();

    [NotBuilt]
    public void UpdateCooldown(string key, float duration, int? index = null) => NotBuilt.Report();

    [NotBuilt]
    public bool IsAuraActive(string key, int? index = null)
    {
        NotBuilt.Report();
        return false;
    }

    /// <summary>Fades in; it belongs to play mode.</summary>
    [NotBuilt]
    public void Show() => NotBuilt.Report();

    [NotBuilt]
    public void Hide() => NotBuilt.Report();

    [NotBuilt]
    public void OptionsChanged() => NotBuilt.Report();
}
