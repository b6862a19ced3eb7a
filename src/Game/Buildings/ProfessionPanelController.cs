using System.Globalization;

namespace Game;

/// <summary>The window of the professions: how far each is, and the labor that is left.</summary>
public partial class ProfessionPanelController : Component
{
    /// <summary>Below this a refill is offered.</summary>
    private const int LittleLabor = 200;

    public GenericPopUpBehaviour popUpBehaviour = null!;
    public ProfessionDetailContainer professionDetailContainerPrefab = null!;
    public RectTransform professionDetailContainerParent = null!;
    public Slider laborSlider = null!;
    public Label laborText = null!;
    public Label laborRegenText = null!;
    public Label professionsPowerText = null!;
    public Button refillLaborButton = null!;

    [NotAuthored] public bool initialized;
    [NotAuthored] public readonly List<ProfessionDetailContainer> professionDetailContainers = [];

    private static ProfessionController Professions => ST.GameplayManager.professionController;

    protected override void Created() => ST.UIManager.coveredByWindow.While(this);

    protected override void Activated()
    {
        Professions.OnProfessionSkillGain += OnSkillGain;
        Professions.OnProfessionRankUp += OnRankUp;
    }

    protected override void Deactivated()
    {
        if (!ST.GameplayManager.Alive())
            return;
        Professions.OnProfessionSkillGain -= OnSkillGain;
        Professions.OnProfessionRankUp -= OnRankUp;
    }

    protected override void Started()
    {
        FillProfessionDetailContainer();
        ProfessionController.TryResetLaborRefillCount();
        laborSlider.Max = ProfessionController.GetMaxLaborAmount();
        UpdateLaborInfo();
        initialized = true;
        refillLaborButton.Click.Add(OnRefillLaborButtonClicked);
    }

    public void FillProfessionDetailContainer()
    {
        foreach (var profession in ProfessionController.GetProfessions())
        {
            var row = professionDetailContainerPrefab.Instantiate(professionDetailContainerParent);
            row.SetData(profession);
            professionDetailContainers.Add(row);
        }
        professionsPowerText.Text = Power(Professions.GetTotalProfessionHeroPowerContribution());
    }

    internal static string Power(int power) => string.Create(CultureInfo.CurrentCulture, $"<sprite name=heroPower> {power:N0}");

    protected override void Frame()
    {
        if (!initialized)
            return;
        UpdateLaborInfo();
        refillLaborButton.Object.Active = ProfessionController.GetCurrentLaborAmount() < LittleLabor;
    }

    public void UpdateLaborInfo()
    {
        uint labor = ProfessionController.GetCurrentLaborAmount();
        laborSlider.Value = labor;
        laborText.Text = $"{ST.Text("labor_point")}: {labor} / {ProfessionController.GetMaxLaborAmount()}";
        laborRegenText.Text = labor >= ProfessionController.GetMaxLaborAmount() ? ""
            : $"+{ProfessionController.GetLaborRegenAmount()} / {ST.FormatSecondsNoZero(ProfessionController.GetNextLaborRegenTimeInSeconds())}";
    }

    public void OnRefillLaborButtonClicked()
    {
        ProfessionController.TryResetLaborRefillCount();
        ST.AudioManager.PlaySound("ButtonPositive");
        long cost = ProfessionController.GetLaborRefillCost();
        string message = ST.Text("refill_are_you_sure", CraftingTools.Line(CurrencyType.Gem, cost));
        if (ProfessionController.GetRefillCount() is > 0 and var count)
            message += "\n" + ST.Text("refill_count_daily", count);
        CraftingTools.Confirm(message, 400, CurrencyType.Gem, cost, Professions.RefillLabor);
    }

    public void OnSkillGain(ProfessionType profession) => UpdateRows();

    public void OnRankUp(ProfessionType profession) => UpdateRows();

    private void UpdateRows()
    {
        foreach (var row in professionDetailContainers)
            row.UpdateSelf();
    }
}

/// <summary>One profession.</summary>
public partial class ProfessionDetailContainer : Component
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
        var saved = ProfessionController.GetProfessionSaveData(profession);
        professionName.Text = ProfessionController.GetProfessionName(profession);
        rank.Text = ProfessionController.GetProfessionRankName(saved.Rank);
        var (stat, amount) = ProfessionController.GetProfessionStatBuff(profession);
        statBonus.Text = ContentDatabase.GetFormattedStatBonusText(stat, amount, includeIcon: false);
        inventory.Text = string.Join("     ", ProfessionController.GetProfessionRelatedCurrencies(profession)
            .Select(static currency =>
                $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(currency)}\">  {ST.FormatNumber(ST.CurrencyManager.GetAmount(currency))}"));
        heroPowerContribution.Text = ProfessionPanelController.Power(ProfessionController.GetProfessionHeroPowerContribution(profession));

        int experience = saved.Experience, required = ProfessionController.GetExperienceRequiredForRank(saved.Rank);
        bool isLast = saved.Rank == ProfessionRank.Legendary;
        xp.Text = isLast ? "Max Rank" : string.Create(CultureInfo.CurrentCulture, $"{experience} / {required}  ({(float)experience / required:P0})");
        (xpBar.Max, xpBar.Value) = isLast ? (1, 1) : (required, experience);

        enableDisableToggle.Changed.Clear();
        enableDisableToggle.SetSilently(saved.IsEnabled);
        enableDisableToggle.Changed.Add(enabled => ProfessionController.EnableProfession(bindedProfession, enabled));
        ST.UIManager.SetSpriteAsync(icon, ProfessionController.GetIconKeyForProfession(profession));
    }

    public void UpdateSelf() => SetData(bindedProfession);
}
