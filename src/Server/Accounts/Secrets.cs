using System.Security.Cryptography;
using System.Text;

namespace Server;

internal static class Secrets
{
    private const string Digits = "0123456789";
    private const string Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

    /// <summary>Random letters and digits.</summary>
    public static string Text(int length) => RandomNumberGenerator.GetString(Letters + Digits, length);

    /// <summary>20 letters and 5 digits; a new player is called "Player" and the digits.</summary>
    public static string PlayerId() => RandomNumberGenerator.GetString(Letters, 20) + RandomNumberGenerator.GetString(Digits, 5);

    /// <summary>How long random secrets are kept. They are too long to be guessed, so a plain hash does.</summary>
    public static byte[] Hash(string secret) => SHA256.HashData(Encoding.UTF8.GetBytes(secret));

    public static bool Same(byte[]? kept, string given) => kept is not null && CryptographicOperations.FixedTimeEquals(kept, Hash(given));
}
