namespace Game;

// How far the professions are, for those who ask for a rank.
public partial class ProfessionController
{
    public static ProfessionRank GetProfessionRankFor(ProfessionType profession) => GetProfessionSaveData(profession).Rank;

    /// <summary>Those that somebody has asked for; the hero's power asks for all.</summary>
    public int GetProfessionCount() => ProfessionTypeData.Count;

    public int GetHowManyProfessionsReachedRank(ProfessionRank rank) => GetProfessions().Count(profession => GetProfessionRankFor(profession) >= rank);

    public bool IsAnyProfessionReachedRank(ProfessionRank rank) => GetHowManyProfessionsReachedRank(rank) > 0;

    public bool IsAllProfessionsReachedRank(ProfessionRank rank) => GetHowManyProfessionsReachedRank(rank) == GetProfessions().Count;
}
