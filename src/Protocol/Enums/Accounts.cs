namespace Protocol;

/// <summary>How the player signed in on this device.</summary>
public enum AuthType
{
    Apple = 0,
    GooglePlayGames = 1,
    Guest = 2,
    NotDetermined = 3,
    Facebook = 4,
}
