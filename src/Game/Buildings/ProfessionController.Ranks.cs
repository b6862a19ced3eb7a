namespace Game;

// How far the professions are, for those who ask for a rank.
public partial class ProfessionController
{
    private static readonly ProfessionType[] Professions = Enum.GetValues<ProfessionType>();

    public ProfessionRank GetProfessionRankFor(ProfessionType profession) =>
        ST.SaveManager.playerProgressData.professionData.professionTypeData.GetValueOrDefault(profession)?.Rank ?? ProfessionRank.Novice;

    /// <summary>All there are: whoever never tried one has not mastered it.</summary>
    public int GetProfessionCount() => Professions.Length;

    public int GetHowManyProfessionsReachedRank(ProfessionRank rank) => Professions.Count(profession => GetProfessionRankFor(profession) >= rank);

    public bool IsAnyProfessionReachedRank(ProfessionRank rank) => GetHowManyProfessionsReachedRank(rank) > 0;

    public bool IsAllProfessionsReachedRank(ProfessionRank rank) => GetHowManyProfessionsReachedRank(rank) == Professions.Length;

    public static string GetProfessionRankName(ProfessionRank rank) => ST.Text($"profession_rank_name_{rank.ToString().ToLowerInvariant()}");
}
