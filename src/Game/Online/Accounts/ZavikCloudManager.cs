using System.Globalization;
using System.Text;
using Newtonsoft.Json;

namespace Game;

/// <summary>A gift code, as stored in the cloud.</summary>
public class GiftCode
{
    // Not used by the game.
    public string? title;
    public string? subtitle;

    /// <summary>Number of claims left. Negative if the code is used up.</summary>
    public int amount;

    /// <summary>Not used by the game.</summary>
    public int duration;
    public string? expiredAt;
    public RewardCollection? rewards;
}

/// <summary>Downloads saves and gift codes from the cloud.</summary>
public class ZavikCloudManager : Component
{
    private const float codeCooldown = 5;

    /// <summary>The save for this session, chosen when the game starts. <see cref="SaveManager"/> loads it from here.</summary>
    [NotAuthored] public SaveManager.CombinedPlayerSaveData? LoadedCombinedPlayerSaveData { get; set; }

    [NotAuthored] public bool giftCodeValidationOnCooldown;

    protected override void Created() => RootManager.cloudManager = this;

    /// <summary>Not used by the game.</summary>
    public bool IsGiftCodeValidationOnCooldown() => giftCodeValidationOnCooldown;

    /// <summary>Downloads the player's save. Returns null if there is none.</summary>
    public async Task<SaveManager.CombinedPlayerSaveData?> GetPlayerData()
    {
        var accounts = OutsideServices.Current.Accounts;
        if (!accounts.IsAuthorized)
        {
            const string message = "[CloudManager@Get Player Data] User is not authorized to save data.";
            Log.Warning(message);
            throw new InvalidOperationException(message);
        }
        var answer = await OutsideServices.Current.Cloud.CallFunction("LoadGame", new Dictionary<string, object?>());
        if ((string?)answer["saveData"] is { } encrypted)
            return JsonConvert.DeserializeObject<SaveManager.CombinedPlayerSaveData>(Decrypt(encrypted, accounts.PlayerId!), SaveManager.jsonSettings);
        Log.Info("[CloudManager@Get Player Data] Encrypted data not found in response.");
        return null;
    }

    /// <summary>Decrypts a save from the cloud. The key is a text that the game shares with the server, followed by the player's id.</summary>
    public static string Decrypt(string encryptedText, string playerId)
    {
        byte[] key = Encoding.Latin1.GetBytes(OutsideServices.Current.ScrambleText + playerId);
        byte[] data = Convert.FromBase64String(encryptedText);
        for (int i = 0; i < data.Length; i++)
            data[i] ^= key[i % key.Length];
        return Encoding.UTF8.GetString(data);
    }

    /// <summary>
    /// Checks a gift code. Calls the first callback with the rewards, or the second one with false and an error message for the player. Calls neither during
    /// the cooldown, if the player isn't signed in, or if the cloud can't be reached.
    /// </summary>
    public void IsValidGiftCode(string enteredCode, Action<RewardCollection?> codeRewardJson, Action<bool, string> codeFailed) =>
        IsValidGiftCodeAsync(enteredCode, codeRewardJson, codeFailed).Forget();

    private async Task IsValidGiftCodeAsync(string enteredCode, Action<RewardCollection?> codeRewardJson, Action<bool, string> codeFailed)
    {
        if (giftCodeValidationOnCooldown || !OutsideServices.Current.Accounts.IsAuthorized)
            return;
        giftCodeValidationOnCooldown = true;
        // Use real time, because the game can be paused while the player enters codes.
        this.CallAfter(() => giftCodeValidationOnCooldown = false, codeCooldown, isTimeScaleDependent: false);
        var items = await OutsideServices.Current.Cloud.LoadGameItems("gift_codes_v2", new HashSet<string> { enteredCode });
        var (code, error) = Validate(items.GetValueOrDefault(enteredCode));
        if (error is null)
            codeRewardJson(code!.rewards);
        else
            codeFailed(false, error);
    }

    private static (GiftCode? Code, string? Error) Validate(string? json)
    {
        if (json is null)
            return (null, ST.Text("gift_code_unknown"));
        GiftCode? code;
        try
        {
            code = JsonConvert.DeserializeObject<GiftCode>(json, SaveManager.jsonSettings);
        }
        catch (JsonException e)
        {
            Log.Error("[CloudManager] Error deserializing gift code. Error Msg: " + e.Message + "  ---  Json: " + json);
            return (null, ST.Text("gift_code_invalid"));
        }
        if (!DateTime.TryParse(code?.expiredAt, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal, out var end))
            return (null, ST.Text("gift_code_invalid"));
        if (ZavikTimeManager.ServerTime > end)
            return (null, ST.Text("gift_code_expired"));
        return code!.amount < 0
            ? (null, ST.Text("gift_code_used_up"))
            : (code, null);
    }
}
