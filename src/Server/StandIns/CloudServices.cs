using Newtonsoft.Json.Linq;

namespace Server;

/// <summary>Calls cloud functions and loads items on behalf of the signed-in player.</summary>
internal sealed class CloudServices(ServiceClient services, PlayerAccounts accounts, Faults faults) : ICloudServices
{
    public async Task<JObject> CallFunction(string name, IReadOnlyDictionary<string, object?> arguments)
    {
        var answer = await Ask("cloud/function", new JObject { ["name"] = name, ["arguments"] = JObject.FromObject(arguments) });
        if (name == "LoadGame" && faults.Has("cloud", "broken-base64"))
            answer["saveData"] = "not*base64";
        if (name == "LoadGame" && faults.Has("cloud", "broken-save"))
            answer["saveData"] = Convert.ToBase64String("no save"u8);
        return answer;
    }

    public async Task<IReadOnlyDictionary<string, string>> LoadGameItems(string collection, IReadOnlySet<string> keys)
    {
        var answer = await Ask("cloud/items", new JObject { ["collection"] = collection, ["keys"] = new JArray(keys) });
        bool broken = faults.Has("cloud", "broken-item");
        return answer.Properties().ToDictionary(item => item.Name, item => broken ? "{ broken" : (string)item.Value!);
    }

    private async Task<JObject> Ask(string operation, JObject arguments)
    {
        if (faults.Has("cloud", "request"))
            throw new RequestFailedException("The request failed.");
        return await services.Ask(operation, await accounts.Signed(arguments), unanswered: faults.Has("cloud", "no-answer"));
    }
}
