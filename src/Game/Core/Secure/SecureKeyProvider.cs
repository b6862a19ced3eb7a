namespace Game;

/// <summary>The keys of masked values. They need not be unique and stay in this process.</summary>
public static class SecureKeyProvider
{
    public static int GenerateKey() => Random.Shared.Next(int.MinValue, int.MaxValue);

    public static long GenerateLongKey() => ((long)GenerateKey() << 32) | (uint)GenerateKey();
}
