using Settings = Game.GameProgressConfig.PlayerLevelingSettings;

namespace Game;

// Talent points: where they come from, and the rules by which a tree keeps or loses them.
public partial class MasteryManager
{
    private const int UsualMaxLevel = 5;

    /// <summary>Unspent points. Shrines count for every mastery.</summary>
    public int GetMasteryAvailablePoints(WeaponMasteryType type) =>
        GetMasteryPointsFor(type, MasteryTab.SkillPointGroup.Level).points + GetMasteryPointsFor(type, MasteryTab.SkillPointGroup.Shrine).points
            + Math.Max(0, GetMastery(type).tomesUsed) - GetMasteryPointsSpent(type);

    public int GetActiveMasteryAvailablePoints() => GetMasteryAvailablePoints(activeMasteryCache);

    /// <summary>Points from one source, and the most it can give.</summary>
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

    /// <summary>The most points a talent takes.</summary>
    public int GetMaxLevelOfTalent(int talentId) => FindNode(talentId)?.maxLevel ?? UsualMaxLevel;

    public bool DoesTalentExistOnMasteryTree(int talentId) => FindNode(talentId) is not null;

    /// <summary>Adds what is left of the points and fits into the talent. Whether it may take any is the screens' matter.</summary>
    public void AddMasteryTalentPoints(WeaponMasteryType type, int talentId, int count)
    {
        int has = GetMasteryTalentPoint(type, talentId);
        int added = Math.Min(Math.Min(GetMasteryAvailablePoints(type), count), GetMaxLevelOfTalent(talentId) - has);
        if (added >= 1)
            GetMastery(type).points[talentId] = has + added;
        SavePlayerMasteryData();
    }

    /// <summary>Takes points back, and with them all that was built on them.</summary>
    public void RemoveMasteryTalentPoints(WeaponMasteryType type, int talentId, int count)
    {
        var points = GetMastery(type).points;
        if (!points.ContainsKey(talentId))
            return;
        TakeWithDependents(type, points, talentId, count);
        SavePlayerMasteryData();
        OnTalentsReset?.Invoke();
    }

    /// <summary>How many points a removal of one would take in all.</summary>
    public int EstimateCascadePointsIfRemoveOne(WeaponMasteryType type, int talentId)
    {
        var points = GetMastery(type).points;
        if (!points.ContainsKey(talentId))
            return 0;
        var left = new OrderedDictionary<int, SecureInt>(points);
        TakeWithDependents(type, left, talentId, 1);
        return SumOf(points) - SumOf(left);
    }

    /// <summary>Empties whatever needs a talent that is no longer full.</summary>
    public void ResetDependentTalents(WeaponMasteryType type, int removedTalentId) =>
        SimulateCascadeRemove(type, removedTalentId, GetMastery(type).points);

    /// <summary>Empties the rows for which the rows above hold too few points.</summary>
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
        int above = 0;
        bool isOpen = true;
        foreach (var (index, row) in TreeOf(type).rows.Index())
        {
            isOpen &= above >= index * levelPerRow;
            foreach (var node in row.nodes)
                if (node.talentData is { } talent)
                    if (isOpen)
                        above += table.GetValueOrDefault(talent.id);
                    else
                        table.Remove(talent.id);
        }
    }

    public void ResetActiveMasteryPoints()
    {
        GetActiveMastery().points.Clear();
        OnTalentsReset?.Invoke();
        ApplyPlayerTalents(false);
        SavePlayerMasteryData();
    }

    /// <summary>Drops saved points of former talents and cuts those above a talent's most; once in a run.</summary>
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
        ApplyPlayerTalents(false);
        SavePlayerMasteryData();
    }

    /// <summary>The active mastery's points by talent.</summary>
    public OrderedDictionary<int, SecureInt> GetTalentPoints() => GetActiveMastery().points;

    /// <summary>Puts on the points of a loadout, which keeps its own. What the former talents have running ends.</summary>
    public void UpdateTalentPoints(WeaponMasteryType type, OrderedDictionary<int, SecureInt> table)
    {
        GetMastery(type).points = new(table);
        if (type == activeMasteryCache)
            OnTalentsReset?.Invoke();
    }

    public void SavePlayerMasteryData() => ST.SaveManager.SavePlayerProgressData();

    private void TakeWithDependents(WeaponMasteryType type, OrderedDictionary<int, SecureInt> table, int talentId, int count)
    {
        table[talentId] -= count;
        if (table[talentId] <= 0)
            table.Remove(talentId);
        // A talent opens others only while it is full.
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
