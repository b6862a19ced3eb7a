using Newtonsoft.Json.Linq;

namespace Protocol;

/// <summary>Cloud functions and the key-value store beside them, asked as the signed-in player. Tasks fail with a <see cref="ServiceException"/>.</summary>
public interface ICloudServices
{
    Task<JObject> CallFunction(string name, IReadOnlyDictionary<string, object?> arguments);

    /// <summary>The game-wide items of a collection whose keys are asked for, each as its JSON text. Unknown keys are left out.</summary>
    Task<IReadOnlyDictionary<string, string>> LoadGameItems(string collection, IReadOnlySet<string> keys);
}
