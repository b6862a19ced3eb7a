namespace Protocol;

public enum GameServicesStatus
{
    Authenticating,
    Authenticated,
}

/// <summary>Sign-in to the platform's game services (Google Play Games).</summary>
public interface IPlatformGameServices
{
    /// <summary>Raised when the status has changed. Arguments: the new status, or null and an error message.</summary>
    event Action<GameServicesStatus?, string?>? AuthenticationStatusChanged;

    bool IsAvailable { get; }

    /// <summary>Starts signing in. <see cref="AuthenticationStatusChanged"/> reports the result.</summary>
    void Authenticate();

    /// <summary>Passes the server auth code to the callback, or null and an error message.</summary>
    void LoadServerCredentials(Action<string?, string?> answer);

    void SignOut();
}
