namespace Protocol;

/// <summary>
/// Screens of the game that the stand-ins of store and videos ask for. They lie above everything and run in real time, because game
/// time may stand still.
/// </summary>
public interface ITestDialogs
{
    /// <summary>Shows product, price and note with the buttons "Buy" and "Cancel"; true on "Buy".</summary>
    Task<bool> ConfirmPurchase(StoreProduct product, string note);

    /// <summary>Shows the test video; true when it was watched. "Watched" can be pressed only after <paramref name="watchTime"/>.</summary>
    Task<bool> ShowVideo(string placement, TimeSpan watchTime);
}
