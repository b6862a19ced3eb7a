namespace Game;

public partial class MasteryManager
{
    /// <summary>None when the game has no such talent.</summary>
    public TalentData? GetTalent(int id)
    {
        foreach (var talent in talentDatabase.talents)
            if (talent.id == id)
                return talent;
        return null;
    }

    /// <summary>Whether the game still has a talent; saves can name former ones.</summary>
    public bool IsTalentExists(int id) => GetTalent(id) is not null;

    public Sprite? GetTalentIcon(int id) => GetTalent(id)?.talentIcon;

    public static string GetTalentName(int id) => ST.GetLocalizedString(LocalizationTable.Talent, $"Talent_{id}_Name");

    /// <summary>With its placeholders as they stand.</summary>
    public static string GetTalentDescriptionStatic(int id) => ST.GetLocalizedString(LocalizationTable.Talent, $"Talent_{id}_Desc");

    /// <summary>The hero's own copy, while the talent is active.</summary>
    public static Talent? GetPlayerTalent(int id) => ST.GameplayManager.player.talents.activeTalents.Find(talent => talent.data.id == id);

    /// <summary>What a talent does, with its numbers at the learned level.</summary>
    /// <param name="withNextLevel">Also with those of the next level.</param>
    /// <param name="owner">Whose damage and stats count; none: the hero's.</param>
    [NotBuilt]
    public string GetTalentDescription(int id, WeaponMasteryType mastery, bool withNextLevel, QVActor? owner = null)
    {
        NotBuilt.Report();
        return GetTalentDescriptionStatic(id);
    }
}
