namespace Game;

/// <summary>Creates the keys for obfuscated values. Keys can repeat, and are never stored.</summary>
public static class SecureKeyProvider
{
    public static int GenerateKey() => Random.Shared.Next(int.MinValue, int.MaxValue);

    public static long GenerateLongKey() => ((long)GenerateKey() << 32) | (uint)GenerateKey();
}
