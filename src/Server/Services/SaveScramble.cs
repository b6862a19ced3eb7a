using System.Text;

namespace Server;

/// <summary>The form in which the cloud hands out a save: its bytes mixed with a shared text and the player's id.</summary>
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
