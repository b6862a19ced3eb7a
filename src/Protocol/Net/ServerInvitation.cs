using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Protocol;

/// <summary>
/// All that a game needs to reach a server: where it listens, the SHA-256 fingerprint of the one certificate to accept, and the key pair
/// that is in force until the login. Written as one text that a host can hand to its guests.
/// </summary>
public sealed record ServerInvitation(string Host, int Port, string Fingerprint, string LoginKey, string LoginIv)
{
    public Uri Endpoint => new UriBuilder("wss", Host, Port).Uri;

    /// <summary>Whether this is the one certificate to accept.</summary>
    public bool Invites(X509Certificate? certificate) =>
        string.Equals(certificate?.GetCertHashString(HashAlgorithmName.SHA256), Fingerprint, StringComparison.OrdinalIgnoreCase);

    /// <summary>The text that game and cloud mix into a downloaded save.</summary>
    public static string ScrambleText(string loginKey) => loginKey[..20];

    public override string ToString() => $"{Endpoint.GetLeftPart(UriPartial.Authority)}/#{Fingerprint}.{LoginKey}.{LoginIv}";

    public static bool TryParse(string? text, [NotNullWhen(true)] out ServerInvitation? invitation)
    {
        invitation = null;
        if (!Uri.TryCreate(text?.Trim(), UriKind.Absolute, out var address) || address.Scheme != "wss" || address.Host.Length == 0)
            return false;
        if (address.Fragment.TrimStart('#').Split('.') is not [{ Length: 64 } fingerprint, { Length: 32 } key, { Length: 16 } iv])
            return false;
        invitation = new ServerInvitation(address.Host, address.Port, fingerprint, key, iv);
        return true;
    }
}
