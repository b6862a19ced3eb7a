namespace Game;

/// <summary>Something that may drop the event's currency.</summary>
public partial class SeasonalGenericTaskContainer : Component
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
