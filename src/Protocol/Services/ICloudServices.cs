using Newtonsoft.Json.Linq;

namespace Protocol;

/// <summary>Cloud functions and item storage, used on behalf of the signed-in player. Failed tasks throw a <see cref="ServiceException"/>.</summary>
public interface ICloudServices
{
    Task<JObject> CallFunction(string name, IReadOnlyDictionary<string, object?> arguments);

    /// <summary>Returns the requested items of a game-wide collection by key, each as JSON. Unknown keys are left out.</summary>
    Task<IReadOnlyDictionary<string, string>> LoadGameItems(string collection, IReadOnlySet<string> keys);
}
