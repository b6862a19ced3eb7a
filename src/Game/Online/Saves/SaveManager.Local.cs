using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;

namespace Game;

// The copy of the save on this device. There is one for each player who has signed in here.
public partial class SaveManager
{
    private const string UnreadableCopySuffix = "_Unreadable";

    /// <summary>Number of the latest text stored under each key. Texts with a lower number are outdated and must not replace it.</summary>
    private static readonly Dictionary<string, int> storedNumbers = [];
    private static int lastNumber;

    public static string GetPlayerLocalSaveKey() => "QVN_CombinedData_" + OutsideServices.Current.Accounts.PlayerId;

    /// <summary>Derives an encryption key from a player's id. Returns the first characters of its Base64-encoded hash.</summary>
    public static string ConvertToFixedLength(string originalId, int length) =>
        Convert.ToBase64String(SHA256.HashData(Encoding.UTF8.GetBytes(originalId)))[..length];

    public static string EncryptString(string plainText, string key, string iv) => PacketCipher.Encrypt(plainText, key, iv);

    public static string DecryptString(string cipherText, string key, string iv) => PacketCipher.Decrypt(cipherText, key, iv);

    /// <summary>Encrypts a text on another thread and stores it, unless a newer one has been stored in the meantime.</summary>
    public void SetDevicePrefs(string key, string json, string decryptKey, string decryptIv) =>
        SetDevicePrefsAsync(key, json, decryptKey, decryptIv).Forget();

    private async Task SetDevicePrefsAsync(string key, string json, string decryptKey, string decryptIv)
    {
        int number = ++lastNumber;
        try
        {
            Store(key, await Task.Run(() => EncryptString(json, decryptKey, decryptIv)), number);
        }
        catch (Exception e)
        {
            Log.Exception(e, this);
        }
    }

    private static void Store(string key, string text, int number)
    {
        if (number < storedNumbers.GetValueOrDefault(key))
            return;
        storedNumbers[key] = number;
        Preferences.SetString(key, text);
    }

    /// <summary>
    /// Returns what is stored for a player, or null if there is nothing or it can't be read. Unreadable data is kept under another key.
    /// </summary>
    public static T? GetDevicePrefs<T>(string key, string playerId) where T : class
    {
        string text = Preferences.GetString(key);
        if (text.Length == 0)
            return null;
        try
        {
            var (decryptKey, iv) = KeysOf(playerId);
            string json = DecryptString(text, decryptKey, iv);
            return JsonConvert.DeserializeObject<T>(json, jsonSettings);
        }
        catch (Exception e) when (IsUnreadable(e))
        {
            Log.Error($"The data that is stored on this device can't be read and was copied to {key}{UnreadableCopySuffix}: {e.Message}");
            Preferences.SetString(key + UnreadableCopySuffix, text);
            return null;
        }
    }

    /// <summary>Returns whether an exception means that a save is damaged or was written by a newer version of the game.</summary>
    internal static bool IsUnreadable(Exception e) =>
        e is FormatException or CryptographicException or JsonException or ArgumentException or OverflowException or InvalidCastException;

    private static void WriteLocalCopyNow(string json, string playerId)
    {
        var (key, iv) = KeysOf(playerId);
        Store(GetPlayerLocalSaveKey(), EncryptString(json, key, iv), ++lastNumber);
    }

    private void WriteLocalCopy(string json, string playerId)
    {
        var (key, iv) = KeysOf(playerId);
        SetDevicePrefs(GetPlayerLocalSaveKey(), json, key, iv);
        isLocalSavePending = false;
    }

    private static (string Key, string Iv) KeysOf(string playerId) => (ConvertToFixedLength(playerId, 32), ConvertToFixedLength(playerId, 16));
}
