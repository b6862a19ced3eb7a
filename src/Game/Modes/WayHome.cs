namespace Game;

/// <summary>The way home that opens where the boss of a run has fallen.</summary>
public sealed partial class WayHome : ProximityPrompt
{
    protected override BottomPopUpController Offer()
    {
        var mode = ST.GameplayManager.ActiveMode;
        // Nothing that lies here is left behind.
        ST.GameplayManager.LootAllItemsOnGround();
        return ST.UIManager.ShowBottomPopUp(ST.Text("way_home"), ST.Text("way_home_desc"), ST.Text("leave"), () =>
        {
            if (mode is not null && ModeExit.IsOpen(mode))
                mode.Leave();
        }, "Labyrinth");
    }
}
