using System.Security.Cryptography;
using System.Text;

namespace Server;

internal static class Secrets
{
    private const string Digits = "0123456789";
    private const string Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

    /// <summary>Returns random letters and digits.</summary>
    public static string Text(int length) => RandomNumberGenerator.GetString(Letters + Digits, length);

    /// <summary>Returns a new player id of 20 letters and 5 digits. New players are called "Player" and these digits.</summary>
    public static string PlayerId() => RandomNumberGenerator.GetString(Letters, 20) + RandomNumberGenerator.GetString(Digits, 5);

    /// <summary>Returns the hash that is stored instead of a random secret. Such secrets are too long to guess, so a plain hash is enough.</summary>
    public static byte[] Hash(string secret) => SHA256.HashData(Encoding.UTF8.GetBytes(secret));

    public static bool Same(byte[]? hash, string secret) => hash is not null && CryptographicOperations.FixedTimeEquals(hash, Hash(secret));
}
