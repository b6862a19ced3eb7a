using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;

namespace Server;

/// <summary>The server's self-signed certificate. Games identify the server by its fingerprint alone, so it is created once and then kept.</summary>
internal static class ServerCertificate
{
    private const int Years = 10;

    public static X509Certificate2 Load(DataFolder folder) =>
        Read(folder.SecretFile("server.pfx", bytes => IsUsable(bytes), Create));

    public static string Fingerprint(X509Certificate2 certificate) => certificate.GetCertHashString(HashAlgorithmName.SHA256);

    private static X509Certificate2 Read(byte[] pfx) => X509CertificateLoader.LoadPkcs12(pfx, null);

    private static bool IsUsable(byte[] pfx)
    {
        try
        {
            using var certificate = Read(pfx);
            return certificate.HasPrivateKey && certificate.NotAfter > DateTime.Now;
        }
        catch (CryptographicException)
        {
            return false;
        }
    }

    private static byte[] Create()
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        var request = new CertificateRequest("CN=Game server", key, HashAlgorithmName.SHA256);
        using var certificate = request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddYears(Years));
        return certificate.Export(X509ContentType.Pfx);
    }
}
