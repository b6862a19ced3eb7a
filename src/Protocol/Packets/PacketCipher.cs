using System.Security.Cryptography;
using System.Text;

namespace Protocol;

/// <summary>
/// The text of a frame: AES-CBC over the packet's UTF-8 text, in Base64. Key and vector are texts too; the vector stays the same for all
/// packets of a key, so this is a format, and the connection's TLS is the protection.
/// </summary>
public static class PacketCipher
{
    public static string Encrypt(string text, string key, string iv)
    {
        using var aes = WithKey(key);
        return Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes(text), Encoding.UTF8.GetBytes(iv)));
    }

    /// <summary>Fails with a <see cref="FormatException"/> or <see cref="CryptographicException"/> when text or keys are wrong.</summary>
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
