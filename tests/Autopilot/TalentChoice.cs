namespace Autopilot;

/// <summary>Decides which talents the hero learns.</summary>
internal static class TalentChoice
{
    /// <summary>
    /// Returns the id of the talent that should get the next point, or null if there are no points or no talents left. Rows that have just been unlocked come
    /// first.
    /// </summary>
    public static int? Next(WeaponMasteryType mastery)
    {
        var masteries = ST.MasteryManager;
        if (masteries.GetMasteryAvailablePoints(mastery) < 1)
            return null;
        var rows = masteries.GetMasteryPresentation(mastery).talentTree.tree.rows;
        for (int row = Math.Min(masteries.GetMasteryPointsSpent(mastery) / MasteryManager.levelPerRow, rows.Count - 1); row >= 0; row--)
            foreach (var node in rows[row].nodes)
                if (node.talentData is { } data && PointsIn(data.id) < node.maxLevel
                    && (node.prequistedTalentId < 0 || PointsIn(node.prequistedTalentId) >= masteries.GetMaxLevelOfTalent(node.prequistedTalentId)))
                    return data.id;
        return null;

        int PointsIn(int id) => masteries.GetMasteryTalentPoint(mastery, id);
    }
}
