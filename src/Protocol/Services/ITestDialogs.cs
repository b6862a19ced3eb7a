namespace Protocol;

/// <summary>
/// Windows of the game that the test store and the test videos open. They appear on top of everything and run in real time, because the
/// game may be paused.
/// </summary>
public interface ITestDialogs
{
    /// <summary>Shows the product, its price and the player's play money. Returns whether the player confirms the purchase.</summary>
    Task<bool> ConfirmPurchase(StoreProduct product, PlayMoney money);

    /// <summary>
    /// Explains that there is no video. Returns whether the player gets the reward: when they click it, or after <paramref name="watchTime"/>.
    /// The result is false if they cancel.
    /// </summary>
    Task<bool> ShowVideo(string placement, TimeSpan watchTime);
}

/// <summary>Play money, which pays for purchases in the test store.</summary>
/// <param name="Owned">Amount that the player has, formatted like a price.</param>
/// <param name="EachDay">Amount that the player gets for each day of play, formatted like a price.</param>
/// <param name="DaysToPlay">Number of days the player must still play to afford the product.</param>
public sealed record PlayMoney(string Owned, string EachDay, int DaysToPlay);
