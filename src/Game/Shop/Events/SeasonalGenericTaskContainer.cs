namespace Game;

/// <summary>Shows an action that can drop the event's currency, and the chance.</summary>
public class SeasonalGenericTaskContainer : Component
{
    public Label title = null!;
    public Label dropChance = null!;

    public void SetUp(SeasonalEventTaskType task, float chance)
    {
        title.Text = SeasonalEventsController.GetTaskTitle(task);
        dropChance.Text = ST.Text("drop_chance_x", chance);
        dropChance.Color = Color.Green;
    }
}
