using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>The remote settings as last fetched. If a key is missing or has another type, the game's default is returned.</summary>
internal sealed class RemoteConfiguration(ServiceClient services, Faults faults) : IRemoteConfiguration
{
    private JObject fetched = [];

    public event Action<ConfigurationResponse>? FetchCompleted;

    public async Task Fetch()
    {
        if (faults.Has("configuration", "exception"))
            throw new RequestFailedException("The configuration couldn't be loaded.");
        var answer = await services.Ask("configuration", [], unanswered: faults.Has("configuration", "no-answer"));
        if (faults.Has("configuration", "status"))
        {
            FetchCompleted?.Invoke(new ConfigurationResponse(ConfigurationStatus.Failed, ""));
            return;
        }
        if (faults.Has("configuration", "wrong-type"))
            foreach (var entry in answer.Properties())
                entry.Value = new JArray();
        fetched = answer;
        FetchCompleted?.Invoke(new ConfigurationResponse(ConfigurationStatus.Success, answer.ToString()));
    }

    public int GetInt(string key, int defaultValue) =>
        fetched[key] is JValue { Value: long and >= int.MinValue and <= int.MaxValue and var number } ? (int)number : defaultValue;

    public float GetFloat(string key, float defaultValue) =>
        fetched[key] is JValue { Type: JTokenType.Integer or JTokenType.Float } value ? (float)value : defaultValue;

    public string GetString(string key, string defaultValue) =>
        fetched[key] is JValue { Type: JTokenType.String } value ? (string)value! : defaultValue;
}
