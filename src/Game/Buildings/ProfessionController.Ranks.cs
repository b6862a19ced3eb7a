namespace Game;

public partial class ProfessionController
{
    public static ProfessionRank GetProfessionRankFor(ProfessionType profession) => GetProfessionSaveData(profession).Rank;

    /// <summary>
    /// Returns the number of professions in the save. Calculating the hero power adds missing ones, so afterwards the save contains all of them.
    /// </summary>
    public int GetProfessionCount() => ProfessionTypeData.Count;

    public int GetHowManyProfessionsReachedRank(ProfessionRank rank) => GetProfessions().Count(profession => GetProfessionRankFor(profession) >= rank);

    public bool IsAnyProfessionReachedRank(ProfessionRank rank) => GetHowManyProfessionsReachedRank(rank) > 0;

    public bool IsAllProfessionsReachedRank(ProfessionRank rank) => GetHowManyProfessionsReachedRank(rank) == GetProfessions().Count;
}
