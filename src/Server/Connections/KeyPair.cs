namespace Server;

/// <summary>Encryption key and initialization vector of a connection, as text.</summary>
internal sealed record KeyPair(string Key, string Iv)
{
    /// <summary>Whether the key has a valid length. False only for the broken key that testers can request.</summary>
    public bool CanEncrypt => Key.Length == 32;

    public string Encrypt(string text) => PacketCipher.Encrypt(text, Key, Iv);

    public string Decrypt(string frame) => PacketCipher.Decrypt(frame, Key, Iv);
}
