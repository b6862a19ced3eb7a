namespace Server;

/// <summary>Key and initialisation vector of one connection, as text.</summary>
internal sealed record KeyPair(string Key, string Iv)
{
    /// <summary>False only for the broken key that testers can ask for.</summary>
    public bool CanEncrypt => Key.Length == 32;

    public string Encrypt(string text) => PacketCipher.Encrypt(text, Key, Iv);

    public string Decrypt(string frame) => PacketCipher.Decrypt(frame, Key, Iv);
}
