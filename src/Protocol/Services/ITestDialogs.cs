namespace Protocol;

/// <summary>
/// Screens of the game that the stand-ins of store and videos ask for. They lie above everything and run in real time, because game
/// time may stand still.
/// </summary>
public interface ITestDialogs
{
    /// <summary>Shows product and price, says that nothing is paid, and asks; true when the player takes it.</summary>
    Task<bool> ConfirmPurchase(StoreProduct product);

    /// <summary>Says that there is no video; true when the reward was taken, which is possible only after <paramref name="watchTime"/>.</summary>
    Task<bool> ShowVideo(string placement, TimeSpan watchTime);
}
