namespace Game;

/// <summary>The portal home that appears when the boss of a run has been defeated.</summary>
public sealed class WayHome : ProximityPrompt
{
    protected override BottomPopUpController Offer()
    {
        var mode = ST.GameplayManager.ActiveMode;
        // Collect all loot, so that nothing is left behind.
        ST.GameplayManager.LootAllItemsOnGround();
        return ST.UIManager.ShowBottomPopUp(ST.Text("way_home"), ST.Text("way_home_desc"), ST.Text("leave"), () =>
        {
            if (mode is not null && ModeExit.IsOpen(mode))
                mode.Leave();
        }, "Labyrinth");
    }
}
