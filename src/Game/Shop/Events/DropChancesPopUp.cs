namespace Game;

/// <summary>Shows the rewards that a draw in a seasonal event can give, and their chances.</summary>
public class DropChancesPopUp : Component
{
    /// <summary>Not used by the code.</summary>
    public GenericPopUpBehaviour popUp = null!;
    public Transform itemsGrid = null!;
    public Label descriptionText = null!;

    public Color MythicColor = new(1, 0.3f, 0.3f), LegendaryColor = new(1, 0.6f, 0.2f), EpicColor = new(0.8f, 0.5f, 1);
    public Color UncommonColor = new(0.4f, 0.8f, 0.4f), CommonColor = new(0.8f, 0.8f, 0.8f);

    public void SetUp(SeasonalEventType type)
    {
        if (!ST.GameplayManager.seasonalEventsController.TryGetValidEventData(type, out var definition, out _))
        {
            Object.Destroy();
            return;
        }
        descriptionText.Text = ST.Text("drop_chances_description", definition.guaranteedBigPrizeEveryAttempts);
        foreach (var reward in definition.attemptRewards.Values)
        {
            var slot = ItemContainer.AddTo(itemsGrid);
            slot.SetData(reward);
            slot.AddBottomText(reward.chanceToDrop.ToString("F2", TextCulture.Current) + "%", GetColorByDropChance(reward.chanceToDrop));
        }
    }

    public Color GetColorByDropChance(float chance) => chance switch
    {
        <= 1 => MythicColor,
        <= 5 => LegendaryColor,
        <= 15 => EpicColor,
        <= 25 => UncommonColor,
        _ => CommonColor,
    };
}
