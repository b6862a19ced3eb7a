namespace Game;

public partial class ProfessionController
{
    public static ProfessionRank GetProfessionRankFor(ProfessionType profession) => GetProfessionSaveData(profession).Rank;

    /// <summary>
    /// Returns the number of professions in the save. Missing ones are added when the hero power is calculated.
    /// </summary>
    public int GetProfessionCount() => ProfessionTypeData.Count;

    public int GetHowManyProfessionsReachedRank(ProfessionRank rank) => GetProfessions().Count(profession => GetProfessionRankFor(profession) >= rank);

    public bool IsAnyProfessionReachedRank(ProfessionRank rank) => GetHowManyProfessionsReachedRank(rank) > 0;

    public bool IsAllProfessionsReachedRank(ProfessionRank rank) => GetHowManyProfessionsReachedRank(rank) == GetProfessions().Count;
}
