using Settings = Game.GameProgressConfig.PlayerLevelingSettings;

namespace Game;

// Talent points: their sources, and the rules for adding and removing them.
public partial class MasteryManager
{
    private const int DefaultMaxLevel = 5;

    /// <summary>Returns the number of unspent talent points. Mastery shrines give a point to every mastery.</summary>
    public int GetMasteryAvailablePoints(WeaponMasteryType type) =>
        GetMasteryPointsFor(type, MasteryTab.SkillPointGroup.Level).points + GetMasteryPointsFor(type, MasteryTab.SkillPointGroup.Shrine).points
            + Math.Max(0, GetMastery(type).tomesUsed) - GetMasteryPointsSpent(type);

    public int GetActiveMasteryAvailablePoints() => GetMasteryAvailablePoints(activeMasteryCache);

    /// <summary>Returns the number of talent points from one source, and its maximum.</summary>
    public (int points, int max) GetMasteryPointsFor(WeaponMasteryType type, MasteryTab.SkillPointGroup skillPointGroup) => skillPointGroup switch
    {
        MasteryTab.SkillPointGroup.Level => (Math.Clamp(GetMasteryLevel(type), 0, Settings.maxMasteryLevel), Settings.maxMasteryLevel),
        MasteryTab.SkillPointGroup.Tome => (GetMastery(type).tomesUsed, Settings.maxMasteryTomeCount),
        MasteryTab.SkillPointGroup.Shrine => (
            ST.SaveManager.playerWorldData.CollectedShrines.Values.Count(static kind => kind == ShrineType.MasteryPoint),
            Settings.maxMasteryShrineCount),
        _ => throw new ArgumentOutOfRangeException(nameof(skillPointGroup)),
    };

    public int GetMasteryPointsSpent(WeaponMasteryType type) => SumOf(GetMastery(type).points);

    public int GetMasteryTalentPoint(WeaponMasteryType type, int talentId) => GetMastery(type).points.GetValueOrDefault(talentId);

    /// <summary>Returns the maximum number of points in a talent.</summary>
    public int GetMaxLevelOfTalent(int talentId) => FindNode(talentId)?.maxLevel ?? DefaultMaxLevel;

    public bool DoesTalentExistOnMasteryTree(int talentId) => FindNode(talentId) is not null;

    /// <summary>
    /// Adds up to this many points to a talent, limited by the unspent points and the talent's maximum. Check its requirements before calling this.
    /// </summary>
    public void AddMasteryTalentPoints(WeaponMasteryType type, int talentId, int count)
    {
        int current = GetMasteryTalentPoint(type, talentId);
        int added = Math.Min(Math.Min(GetMasteryAvailablePoints(type), count), GetMaxLevelOfTalent(talentId) - current);
        if (added >= 1)
            GetMastery(type).points[talentId] = current + added;
        SavePlayerMasteryData();
    }

    /// <summary>Removes points from a talent, and all points that depended on them.</summary>
    public void RemoveMasteryTalentPoints(WeaponMasteryType type, int talentId, int count)
    {
        var points = GetMastery(type).points;
        if (!points.ContainsKey(talentId))
            return;
        RemoveWithDependents(type, points, talentId, count);
        SavePlayerMasteryData();
        OnTalentsReset.Raise();
    }

    /// <summary>Returns the total number of points that would be lost if one point were removed from the talent.</summary>
    public int EstimateCascadePointsIfRemoveOne(WeaponMasteryType type, int talentId)
    {
        var points = GetMastery(type).points;
        if (!points.ContainsKey(talentId))
            return 0;
        var remaining = new OrderedDictionary<int, SecureInt>(points);
        RemoveWithDependents(type, remaining, talentId, 1);
        return SumOf(points) - SumOf(remaining);
    }

    /// <summary>Not used by the game: removes all points from talents that require this one, directly or indirectly.</summary>
    public void ResetDependentTalents(WeaponMasteryType type, int removedTalentId) =>
        SimulateCascadeRemove(type, removedTalentId, GetMastery(type).points);

    /// <summary>Not used by the game: removes all points from rows that require more points in the rows above.</summary>
    public void ResetLockedRows(WeaponMasteryType type) => SimulateLockedRowRemovals(type, GetMastery(type).points);

    public void SimulateCascadeRemove(WeaponMasteryType type, int removedTalentId, OrderedDictionary<int, SecureInt> table)
    {
        foreach (var row in TreeOf(type).rows)
            foreach (var node in row.nodes)
                if (node.talentData is { } talent && node.prequistedTalentId == removedTalentId)
                {
                    table.Remove(talent.id);
                    SimulateCascadeRemove(type, talent.id, table);
                }
    }

    public void SimulateLockedRowRemovals(WeaponMasteryType type, OrderedDictionary<int, SecureInt> table)
    {
        int pointsAbove = 0;
        bool isOpen = true;
        foreach (var (index, row) in TreeOf(type).rows.Index())
        {
            isOpen &= pointsAbove >= index * levelPerRow;
            foreach (var node in row.nodes)
                if (node.talentData is { } talent)
                    if (isOpen)
                        pointsAbove += table.GetValueOrDefault(talent.id);
                    else
                        table.Remove(talent.id);
        }
    }

    public void ResetActiveMasteryPoints()
    {
        GetActiveMastery().points.Clear();
        OnTalentsReset.Raise();
        ApplyPlayerTalents(validateFirst: false);
        SavePlayerMasteryData();
    }

    /// <summary>Removes saved points of talents that no longer exist, and points above a talent's maximum. Only the first call does anything.</summary>
    public void ValidateTalentPoints()
    {
        if (masteryPointsValidatedOnce)
            return;
        masteryPointsValidatedOnce = true;
        bool isChanged = false;
        foreach (var mastery in playerMasteryData.data?.Values ?? (IEnumerable<MasterySaveData>)[])
            foreach (var (id, points) in mastery.points.ToList())
                if (!DoesTalentExistOnMasteryTree(id))
                    isChanged |= mastery.points.Remove(id);
                else if (points > GetMaxLevelOfTalent(id))
                {
                    mastery.points[id] = GetMaxLevelOfTalent(id);
                    isChanged = true;
                }
        if (!isChanged)
            return;
        ApplyPlayerTalents(validateFirst: false);
        SavePlayerMasteryData();
    }

    /// <summary>Returns the points of the active mastery by talent id.</summary>
    public OrderedDictionary<int, SecureInt> GetTalentPoints() => GetActiveMastery().points;

    /// <summary>Replaces a mastery's points with a copy of a loadout's. Running abilities of the active mastery end.</summary>
    public void UpdateTalentPoints(WeaponMasteryType type, OrderedDictionary<int, SecureInt> table)
    {
        GetMastery(type).points = new(table);
        if (type == activeMasteryCache)
            OnTalentsReset.Raise();
    }

    public void SavePlayerMasteryData() => ST.SaveManager.SavePlayerProgressData();

    private void RemoveWithDependents(WeaponMasteryType type, OrderedDictionary<int, SecureInt> table, int talentId, int count)
    {
        table[talentId] -= count;
        if (table[talentId] <= 0)
            table.Remove(talentId);
        // Talents are only unlocked while the talent they require is maxed out.
        SimulateCascadeRemove(type, talentId, table);
        SimulateLockedRowRemovals(type, table);
    }

    private TalentTree TreeOf(WeaponMasteryType type) => GetMasteryPresentation(type).talentTree.tree;

    private TalentTreeNode? FindNode(int talentId)
    {
        foreach (var type in Enum.GetValues<WeaponMasteryType>())
            foreach (var row in TreeOf(type).rows)
                foreach (var node in row.nodes)
                    if (node.talentData?.id == talentId)
                        return node;
        return null;
    }

    private static int SumOf(OrderedDictionary<int, SecureInt> points)
    {
        int sum = 0;
        foreach (int spent in points.Values)
            sum += spent;
        return sum;
    }
}
