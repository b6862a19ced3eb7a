namespace Protocol;

/// <summary>
/// Screens of the game that the stand-ins of store and videos ask for. They lie above everything and run in real time, because game
/// time may stand still.
/// </summary>
public interface ITestDialogs
{
    /// <summary>Shows product and price, says what play money he has, and asks; true when the player takes it.</summary>
    Task<bool> ConfirmPurchase(StoreProduct product, PlayMoney money);

    /// <summary>Says that there is no video; true when the reward was taken, which is possible only after <paramref name="watchTime"/>.</summary>
    Task<bool> ShowVideo(string placement, TimeSpan watchTime);
}

/// <summary>What the test store is paid with.</summary>
/// <param name="Owned">Written like a price, as is <paramref name="EachDay"/>.</param>
/// <param name="DaysToPlay">So many more, and it is enough for the product.</param>
public sealed record PlayMoney(string Owned, string EachDay, int DaysToPlay);
