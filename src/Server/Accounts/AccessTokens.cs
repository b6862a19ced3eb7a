using System.Buffers.Text;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// Proofs of identity that the sign-in hands out and the game server checks: player, end and a keyed hash over both. They run on the
/// unshifted clock.
/// </summary>
internal sealed class AccessTokens(byte[] key, TimeProvider time)
{
    public const int KeyBytes = 32;
    public static readonly TimeSpan Life = TimeSpan.FromHours(1);

    public string Issue(string player)
    {
        string claim = $"{player}.{(time.GetUtcNow() + Life).ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture)}";
        return $"{claim}.{Seal(claim)}";
    }

    /// <summary>Who a genuine token speaks for, and how long ago it ended (negative while it holds). Null for anything else.</summary>
    public (string Player, TimeSpan ExpiredSince)? Read(string? token)
    {
        int cut = token?.LastIndexOf('.') ?? -1;
        if (cut <= 0)
            return null;
        string claim = token![..cut];
        if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(token[(cut + 1)..]), Encoding.UTF8.GetBytes(Seal(claim))))
            return null;
        string[] parts = claim.Split('.');
        var end = DateTimeOffset.FromUnixTimeSeconds(long.Parse(parts[1], CultureInfo.InvariantCulture));
        return (parts[0], time.GetUtcNow() - end);
    }

    private string Seal(string claim) => Base64Url.EncodeToString(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(claim)));
}
