using System.Buffers.Text;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// Creates and checks the access tokens that prove a player's identity to the game server. A token contains the player's id, its expiration
/// time and a keyed hash of both. Expiration uses the real time, not the server time that testers can change.
/// </summary>
internal sealed class AccessTokens(byte[] key, TimeProvider time)
{
    public const int KeyBytes = 32;
    public static readonly TimeSpan Life = TimeSpan.FromHours(1);

    public string Issue(string player)
    {
        string claim = $"{player}.{(time.GetUtcNow() + Life).ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture)}";
        return $"{claim}.{Sign(claim)}";
    }

    /// <summary>
    /// Returns the player id in a token and the time since the token expired, which is negative while it is valid. Returns null if the
    /// token isn't genuine.
    /// </summary>
    public (string Player, TimeSpan ExpiredSince)? Read(string? token)
    {
        int cut = token?.LastIndexOf('.') ?? -1;
        if (cut <= 0)
            return null;
        string claim = token![..cut];
        if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(token[(cut + 1)..]), Encoding.UTF8.GetBytes(Sign(claim))))
            return null;
        string[] parts = claim.Split('.');
        var end = DateTimeOffset.FromUnixTimeSeconds(long.Parse(parts[1], CultureInfo.InvariantCulture));
        return (parts[0], time.GetUtcNow() - end);
    }

    private string Sign(string claim) => Base64Url.EncodeToString(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(claim)));
}
