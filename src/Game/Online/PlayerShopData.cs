namespace Game;

/// <summary>The save's record of the shop.</summary>
[NotBuilt]
public partial class PlayerShopData
{
    public SigninTrackers signinTrackers = new();

    /// <summary>The weekly and the monthly sign-in.</summary>
    [NotBuilt]
    public partial class SigninTrackers
    {
        /// <summary>Begins the period of every tracker that is due.</summary>
        [NotBuilt]
        public void ShouldResetAnyTracker() => NotBuilt.Report();
    }
}
