namespace Protocol;

public enum ConfigurationStatus
{
    None,
    Failed,
    Success,
}

public sealed record ConfigurationResponse(ConfigurationStatus Status, string Body);

/// <summary>Settings that can be changed without a new version of the game.</summary>
public interface IRemoteConfiguration
{
    event Action<ConfigurationResponse>? FetchCompleted;

    Task Fetch();

    int GetInt(string key, int defaultValue);

    float GetFloat(string key, float defaultValue);

    string GetString(string key, string defaultValue);
}
