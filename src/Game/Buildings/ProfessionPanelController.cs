namespace Game;

/// <summary>The professions window. Shows the progress in each profession and the remaining labor points.</summary>
public class ProfessionPanelController : Component
{
    /// <summary>A refill is offered when the player has fewer labor points than this.</summary>
    private const int RefillThreshold = 200;

    /// <summary>Not used by the code.</summary>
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

    protected override void Activated()
    {
        Professions.OnProfessionSkillGain.While(this, OnSkillGain);
        Professions.OnProfessionRankUp.While(this, OnRankUp);
    }

    protected override void FirstFrame()
    {
        FillProfessionDetailContainer();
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
        professionsPowerText.Text = ST.HeroPowerText(Professions.GetTotalProfessionHeroPowerContribution());
    }

    protected override void Frame()
    {
        if (!initialized)
            return;
        UpdateLaborInfo();
        refillLaborButton.Object.Active = ProfessionController.GetCurrentLaborAmount() < RefillThreshold;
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
        long cost = ProfessionController.GetLaborRefillCost();
        string message = ST.Text("refill_are_you_sure", CraftingTools.Line(CurrencyType.Gem, cost));
        if (ProfessionController.GetRefillCount() is > 0 and var count)
            message += "\n" + ST.Text("refill_count_daily", count);
        CraftingTools.Confirm(message, 400, CurrencyType.Gem, cost, Professions.RefillLabor, IsStillWorthIt);

        // The player may confirm much later, when the price has been reset or the labor points have regenerated.
        bool IsStillWorthIt() => ProfessionController.GetLaborRefillCost() == cost && ProfessionController.GetCurrentLaborAmount() < RefillThreshold;
    }

    public void OnSkillGain(ProfessionType profession) => UpdateRows();

    public void OnRankUp(ProfessionType profession) => UpdateRows();

    private void UpdateRows()
    {
        foreach (var row in professionDetailContainers)
            row.UpdateSelf();
    }
}
