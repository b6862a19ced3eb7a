using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;

namespace Game;

// The copy of the save on this device, one for each player who signed in here.
public partial class SaveManager
{
    private const string UnreadableCopySuffix = "_Unreadable";

    private static readonly Dictionary<string, int> storedWrites = [];
    private static int lastWrite;

    public static string GetPlayerLocalSaveKey() => "QVN_CombinedData_" + OutsideServices.Current.Accounts.PlayerId;

    /// <summary>Key material of a player: letters and digits of a digest of the id.</summary>
    public static string ConvertToFixedLength(string originalId, int length) =>
        Convert.ToBase64String(SHA256.HashData(Encoding.UTF8.GetBytes(originalId)))[..length];

    public static string EncryptString(string plainText, string key, string iv) => PacketCipher.Encrypt(plainText, key, iv);

    public static string DecryptString(string cipherText, string key, string iv) => PacketCipher.Decrypt(cipherText, key, iv);

    /// <summary>
    /// Encrypts on a worker, then stores. Writes are numbered, so that one which took longer never replaces a newer one.
    /// </summary>
    public void SetDevicePrefs(string key, string json, string decryptKey, string decryptIv) =>
        SetDevicePrefsAsync(key, json, decryptKey, decryptIv).Forget();

    private async Task SetDevicePrefsAsync(string key, string json, string decryptKey, string decryptIv)
    {
        int number = ++lastWrite;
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
        if (number < storedWrites.GetValueOrDefault(key))
            return;
        storedWrites[key] = number;
        Preferences.SetString(key, text);
    }

    /// <summary>
    /// What is stored for a player; null when there is nothing or it cannot be read. A damaged text is kept aside, and the game goes on
    /// with the next source.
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
            Log.Error($"The copy on this device cannot be read and is kept as {key}{UnreadableCopySuffix}: {e.Message}");
            Preferences.SetString(key + UnreadableCopySuffix, text);
            return null;
        }
    }

    /// <summary>What reading throws when a save is damaged, or written by a newer version of the game.</summary>
    internal static bool IsUnreadable(Exception e) =>
        e is FormatException or CryptographicException or JsonException or ArgumentException or OverflowException or InvalidCastException;

    private static void WriteLocalCopyNow(string json, string playerId)
    {
        var (key, iv) = KeysOf(playerId);
        Store(GetPlayerLocalSaveKey(), EncryptString(json, key, iv), ++lastWrite);
    }

    private void WriteLocalCopy(string json, string playerId)
    {
        var (key, iv) = KeysOf(playerId);
        SetDevicePrefs(GetPlayerLocalSaveKey(), json, key, iv);
        isLocalSaveDue = false;
    }

    private static (string Key, string Iv) KeysOf(string playerId) => (ConvertToFixedLength(playerId, 32), ConvertToFixedLength(playerId, 16));
}
