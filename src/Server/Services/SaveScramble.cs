using System.Text;

namespace Server;

/// <summary>Scrambles a save for the download from the cloud, using a shared text and the player's id. The game restores it the same way.</summary>
internal static class SaveScramble
{
    public static string Scramble(string save, string sharedText, string player)
    {
        byte[] key = Encoding.Latin1.GetBytes(sharedText + player);
        byte[] bytes = Encoding.UTF8.GetBytes(save);
        for (int i = 0; i < bytes.Length; i++)
            bytes[i] ^= key[i % key.Length];
        return Convert.ToBase64String(bytes);
    }
}
