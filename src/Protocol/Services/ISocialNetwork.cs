namespace Protocol;

/// <summary>Login to the social network (Facebook).</summary>
public interface ISocialNetwork
{
    bool IsInitialized { get; }

    /// <summary>Whether the platform requires a tracking preference and a nonce for the login.</summary>
    bool NeedsTrackingLogin { get; }

    /// <summary>Access token of the last login. Null or empty if there is none.</summary>
    string? AccessToken { get; }

    void Initialize(Action completed);

    void EnableAdvertiserTracking();

    void ReportActivation();

    /// <summary>Logs in and passes the result to the callback. The result can be null.</summary>
    void LogIn(IReadOnlyList<string> permissions, Action<SocialLoginResult?> answer);

    void LogInWithTracking(IReadOnlyList<string> permissions, string nonce, Action<SocialLoginResult?> answer);
}

public sealed record SocialLoginResult(string? Error, bool Cancelled, string? RawResult);
