using System.Globalization;

namespace Game;

/// <summary>A row of the professions window. Shows the rank, progress and bonuses of one profession.</summary>
public class ProfessionDetailContainer : Component
{
    public Label professionName = null!;
    public Label rank = null!;
    public Label xp = null!;
    public Label statBonus = null!;
    public Label inventory = null!;
    public Label heroPowerContribution = null!;
    public Slider xpBar = null!;
    public Toggle enableDisableToggle = null!;
    public Image icon = null!;

    [NotAuthored] public ProfessionType bindedProfession;

    public void SetData(ProfessionType profession)
    {
        bindedProfession = profession;
        var data = ProfessionController.GetProfessionSaveData(profession);
        professionName.Text = ProfessionController.GetProfessionName(profession);
        rank.Text = ProfessionController.GetProfessionRankName(data.Rank);
        var (stat, amount) = ProfessionController.GetProfessionStatBuff(profession);
        statBonus.Text = ContentDatabase.GetFormattedStatBonusText(stat, amount, includeIcon: false);
        inventory.Text = string.Join("     ", ProfessionController.GetProfessionRelatedCurrencies(profession)
            .Select(static currency =>
                $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(currency)}\">  {ST.FormatNumber(ST.CurrencyManager.GetAmount(currency))}"));
        heroPowerContribution.Text = ST.HeroPowerText(ProfessionController.GetProfessionHeroPowerContribution(profession));

        int experience = data.Experience, required = ProfessionController.GetExperienceRequiredForRank(data.Rank);
        bool isLast = data.Rank == ProfessionRank.Legendary;
        xp.Text = isLast ? ST.Text("max_rank") : string.Create(CultureInfo.CurrentCulture, $"{experience} / {required}  ({(float)experience / required:P0})");
        (xpBar.Max, xpBar.Value) = isLast ? (1, 1) : (required, experience);

        enableDisableToggle.Changed.Clear();
        enableDisableToggle.SetSilently(data.IsEnabled);
        enableDisableToggle.Changed.Add(enabled => ProfessionController.EnableProfession(bindedProfession, enabled));
        ST.UIManager.SetSpriteAsync(icon, ProfessionController.GetIconKeyForProfession(profession));
    }

    public void UpdateSelf() => SetData(bindedProfession);
}
