namespace Protocol;

public enum GameServicesStatus
{
    NotAuthenticated,
    Authenticating,
    Authenticated,
}

/// <summary>The platform's own sign-in to its game services (Google Play Games).</summary>
public interface IPlatformGameServices
{
    /// <summary>The new status, or null with the description of an error.</summary>
    event Action<GameServicesStatus?, string?>? AuthenticationStatusChanged;

    bool IsAvailable { get; }

    /// <summary>The answer comes through <see cref="AuthenticationStatusChanged"/>.</summary>
    void Authenticate();

    /// <summary>Answers with the server auth code, or null with the description of an error.</summary>
    void LoadServerCredentials(Action<string?, string?> answer);

    void SignOut();
}
