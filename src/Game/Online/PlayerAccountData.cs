namespace Game;

/// <summary>The save's record of the account.</summary>
[NotBuilt]
public partial class PlayerAccountData
{
    public PlayerShopData shopData = new();
}
