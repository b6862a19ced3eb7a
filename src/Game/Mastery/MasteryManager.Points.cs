namespace Game;

public partial class MasteryManager
{
    /// <summary>Unspent points.</summary>
    [NotBuilt]
    public int GetMasteryAvailablePoints(WeaponMasteryType type)
    {
        NotBuilt.Report();
        return 0;
    }

    public int GetActiveMasteryAvailablePoints() => GetMasteryAvailablePoints(activeMasteryCache);

    /// <summary>Points from one source, and the most it can give.</summary>
    [NotBuilt]
    public (int points, int max) GetMasteryPointsFor(WeaponMasteryType type, MasteryTab.SkillPointGroup skillPointGroup)
    {
        NotBuilt.Report();
        return default;
    }

    public int GetMasteryPointsSpent(WeaponMasteryType type)
    {
        int spent = 0;
        foreach (int points in GetMastery(type).points.Values)
            spent += points;
        return spent;
    }

    public int GetMasteryTalentPoint(WeaponMasteryType type, int talentId) => GetMastery(type).points.GetValueOrDefault(talentId);

    /// <summary>The most points a talent takes.</summary>
    [NotBuilt]
    public int GetMaxLevelOfTalent(int talentId)
    {
        NotBuilt.Report();
        return 5;
    }

    [NotBuilt]
    public bool DoesTalentExistOnMasteryTree(int talentId)
    {
        NotBuilt.Report();
        return true;
    }

    /// <summary>Adds what is left of the points and fits into the talent. Whether it may take any is the screens' matter.</summary>
    [NotBuilt]
    public void AddMasteryTalentPoints(WeaponMasteryType type, int talentId, int count) => NotBuilt.Report();

    /// <summary>Takes points back, and with them all that was built on them.</summary>
    [NotBuilt]
    public void RemoveMasteryTalentPoints(WeaponMasteryType type, int talentId, int count) => NotBuilt.Report();

    /// <summary>How many points a removal of one would take in all.</summary>
    [NotBuilt]
    public int EstimateCascadePointsIfRemoveOne(WeaponMasteryType type, int talentId)
    {
        NotBuilt.Report();
        return 0;
    }

    [NotBuilt]
    public void ResetActiveMasteryPoints() => NotBuilt.Report();

    /// <summary>Repairs saved points, once in a run.</summary>
    [NotBuilt]
    public void ValidateTalentPoints() => NotBuilt.Report();

    /// <summary>The active mastery's points by talent.</summary>
    public OrderedDictionary<int, SecureInt> GetTalentPoints() => GetActiveMastery().points;

    /// <summary>Puts on the points of a loadout, which keeps its own.</summary>
    public void UpdateTalentPoints(WeaponMasteryType type, OrderedDictionary<int, SecureInt> table) => GetMastery(type).points = new(table);

    public void SavePlayerMasteryData() => RootManager.saveManager.SavePlayerProgressData();

    /// <summary>Gives the hero the learned talents anew.</summary>
    [NotBuilt]
    public void ApplyPlayerTalents(bool validateFirst) => NotBuilt.Report();

    /// <summary>Applies the learned talents anew a moment later, once for all requests.</summary>
    [NotBuilt]
    public void ScheduleTalentUpdate() => NotBuilt.Report();

    /// <summary>Only tells the abilities to begin anew.</summary>
    public void ForceRebuildTalents() => OnTalentsReset?.Invoke();
}
