namespace Server;

/// <summary>
/// Simulates the platform's game services. On a desktop the player is always signed in, and the server auth code comes from a secret of
/// this device.
/// </summary>
internal sealed class PlatformGameServices(DeviceFile device, Faults faults) : IPlatformGameServices
{
    public event Action<GameServicesStatus?, string?>? AuthenticationStatusChanged;

    public bool IsAvailable => !faults.Has("sign-in", "platform-unavailable");

    public void Authenticate()
    {
        if (faults.Has("sign-in", "platform-without-result"))
            AuthenticationStatusChanged?.Invoke(GameServicesStatus.Authenticating, null);
        else if (faults.Has("sign-in", "platform-error"))
            AuthenticationStatusChanged?.Invoke(null, "The platform refused the sign-in.");
        else
            AuthenticationStatusChanged?.Invoke(GameServicesStatus.Authenticated, null);
    }

    public void LoadServerCredentials(Action<string?, string?> answer) => answer(device.Content.GoogleCode, null);

    public void SignOut()
    {
        // Keep the device's secret, so that the same button finds the same account again.
    }
}

/// <summary>Simulates the login to the social network. The access token comes from the secret of this device, too.</summary>
internal sealed class SocialNetwork(DeviceFile device, Faults faults) : ISocialNetwork
{
    public bool IsInitialized { get; private set; }

    public bool NeedsTrackingLogin => false;

    public string? AccessToken { get; private set; }

    public void Initialize(Action completed)
    {
        IsInitialized = true;
        completed();
    }

    public void EnableAdvertiserTracking()
    {
        // There are no ads.
    }

    public void ReportActivation()
    {
        // Activations aren't counted.
    }

    public void LogInWithTracking(IReadOnlyList<string> permissions, string nonce, Action<SocialLoginResult?> answer) =>
        LogIn(permissions, answer);

    public void LogIn(IReadOnlyList<string> permissions, Action<SocialLoginResult?> answer)
    {
        AccessToken = faults.Has("sign-in", "social-without-token") ? null : device.Content.FacebookCode;
        answer(Result());
    }

    private SocialLoginResult? Result()
    {
        if (faults.Has("sign-in", "social-missing"))
            return null;
        if (faults.Has("sign-in", "social-error"))
            return new SocialLoginResult("The network refused the login.", Cancelled: false, RawResult: null);
        if (faults.Has("sign-in", "social-cancelled"))
            return new SocialLoginResult(Error: null, Cancelled: true, """{"cancelled":true}""");
        return new SocialLoginResult(Error: null, Cancelled: false, faults.Has("sign-in", "social-empty") ? "" : """{"granted":"public_profile"}""");
    }
}
