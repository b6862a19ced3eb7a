namespace Game;

// How far the professions are, for those who ask for a rank.
public partial class ProfessionController
{
    public static ProfessionRank GetProfessionRankFor(ProfessionType profession) => ProfessionTypeData.GetValueOrDefault(profession)?.Rank ?? ProfessionRank.Novice;

    /// <summary>All there are: whoever never tried one has not mastered it.</summary>
    public int GetProfessionCount() => GetProfessions().Count;

    public int GetHowManyProfessionsReachedRank(ProfessionRank rank) => GetProfessions().Count(profession => GetProfessionRankFor(profession) >= rank);

    public bool IsAnyProfessionReachedRank(ProfessionRank rank) => GetHowManyProfessionsReachedRank(rank) > 0;

    public bool IsAllProfessionsReachedRank(ProfessionRank rank) => GetHowManyProfessionsReachedRank(rank) == GetProfessionCount();
}
