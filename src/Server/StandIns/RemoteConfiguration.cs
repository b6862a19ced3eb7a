using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>Remote settings as last fetched. A missing key, or one of another type, gives the game's default.</summary>
internal sealed class RemoteConfiguration(ServiceClient services, Faults faults) : IRemoteConfiguration
{
    private JObject fetched = [];

    public event Action<ConfigurationResponse>? FetchCompleted;

    public async Task Fetch()
    {
        if (faults.Has("configuration", "exception"))
            throw new RequestFailedException("The configuration could not be fetched.");
        var answer = await services.Ask("configuration", [], unanswered: faults.Has("configuration", "no-answer"));
        if (faults.Has("configuration", "status"))
        {
            FetchCompleted?.Invoke(new ConfigurationResponse(ConfigurationStatus.Failed, ConfigurationOrigin.Default, ""));
            return;
        }
        if (faults.Has("configuration", "wrong-type"))
            foreach (var entry in answer.Properties())
                entry.Value = new JArray();
        fetched = answer;
        FetchCompleted?.Invoke(new ConfigurationResponse(ConfigurationStatus.Success, ConfigurationOrigin.Remote, answer.ToString()));
    }

    public int GetInt(string key, int defaultValue) =>
        fetched[key] is JValue { Value: long and >= int.MinValue and <= int.MaxValue and var number } ? (int)number : defaultValue;

    public float GetFloat(string key, float defaultValue) =>
        fetched[key] is JValue { Type: JTokenType.Integer or JTokenType.Float } value ? (float)value : defaultValue;

    public string GetString(string key, string defaultValue) =>
        fetched[key] is JValue { Type: JTokenType.String } value ? (string)value! : defaultValue;
}
