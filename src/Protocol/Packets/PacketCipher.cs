using System.Security.Cryptography;
using System.Text;

namespace Protocol;

/// <summary>
/// Encrypts the text of a packet with AES-CBC and encodes it as Base64. Key and initialization vector are texts as well. The vector is the
/// same for all packets, so this doesn't protect the connection; TLS does.
/// </summary>
public static class PacketCipher
{
    public static string Encrypt(string text, string key, string iv)
    {
        using var aes = WithKey(key);
        return Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes(text), Encoding.UTF8.GetBytes(iv)));
    }

    /// <summary>
    /// Decrypts the text of a packet. Throws a <see cref="FormatException"/> or <see cref="CryptographicException"/> if the text or a key
    /// is wrong.
    /// </summary>
    public static string Decrypt(string text, string key, string iv)
    {
        using var aes = WithKey(key);
        ReadOnlySpan<byte> bytes = aes.DecryptCbc(Convert.FromBase64String(text), Encoding.UTF8.GetBytes(iv));
        return Encoding.UTF8.GetString(bytes.StartsWith(Encoding.UTF8.Preamble) ? bytes[Encoding.UTF8.Preamble.Length..] : bytes);
    }

    private static Aes WithKey(string key)
    {
        var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(key);
        return aes;
    }
}
