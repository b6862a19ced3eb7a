namespace Protocol;

/// <summary>The social network's login (Facebook).</summary>
public interface ISocialNetwork
{
    bool IsInitialized { get; }

    /// <summary>The platform asks for a tracking preference and a nonce before it logs in.</summary>
    bool NeedsTrackingLogin { get; }

    /// <summary>The token text of the last login; null or empty without one.</summary>
    string? AccessToken { get; }

    void Initialize(Action completed);

    void EnableAdvertiserTracking();

    void ReportActivation();

    /// <summary>Answers with the result, which can be missing.</summary>
    void LogIn(IReadOnlyList<string> permissions, Action<SocialLoginResult?> answer);

    void LogInWithTracking(IReadOnlyList<string> permissions, string nonce, Action<SocialLoginResult?> answer);
}

public sealed record SocialLoginResult(string? Error, bool Cancelled, string? RawResult);
