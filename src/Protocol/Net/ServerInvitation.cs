using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Protocol;

/// <summary>
/// Everything a game needs to connect to a server: its address, the SHA-256 fingerprint of its certificate, and the keys used until the
/// login. <see cref="ToString"/> turns it into a single text that a host can send to guests.
/// </summary>
public sealed record ServerInvitation(string Host, int Port, string Fingerprint, string LoginKey, string LoginIv)
{
    public Uri Endpoint => new UriBuilder("wss", Host, Port).Uri;

    /// <summary>Returns whether the certificate belongs to the server that sent this invitation.</summary>
    public bool Invites(X509Certificate? certificate) =>
        string.Equals(certificate?.GetCertHashString(HashAlgorithmName.SHA256), Fingerprint, StringComparison.OrdinalIgnoreCase);

    /// <summary>Returns the text that the server uses to scramble a downloaded save, and the game to restore it.</summary>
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
