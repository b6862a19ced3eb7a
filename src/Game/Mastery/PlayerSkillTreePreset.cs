using System.Text;

namespace Game;

/// <summary>One way to spend the soul gems. Players share them as short codes.</summary>
public class PlayerSkillTreePreset
{
    /// <summary>Letters of a name, typed or shared.</summary>
    public const int MostLetters = 24;

    public string name = "";

    /// <summary>Points by the node's place in the tree.</summary>
    public OrderedDictionary<int, int> levelsByIndex = [];

    public string ExportPreset()
    {
        using var bytes = new MemoryStream();
        using var writer = new BinaryWriter(bytes, new UTF8Encoding(false));
        writer.Write(name ?? "");
        writer.Write(levelsByIndex.Count);
        foreach (var (node, points) in levelsByIndex)
        {
            writer.Write(node);
            writer.Write(points);
        }
        return Convert.ToBase64String(bytes.ToArray()).TrimEnd('=').Replace('+', '-').Replace('/', '_');
    }

    /// <summary>Codes come from other players: whatever they say is judged by the tree afterwards.</summary>
    /// <exception cref="FormatException">That is no code.</exception>
    internal static PlayerSkillTreePreset Decode(string code)
    {
        // Whoever copies a line copies its end, too.
        string text = string.Concat(code.Where(static letter => !char.IsWhiteSpace(letter))).Replace('-', '+').Replace('_', '/');
        text += (text.Length % 4) switch { 2 => "==", 3 => "=", _ => "" };
        using var reader = new BinaryReader(new MemoryStream(Convert.FromBase64String(text)), Encoding.UTF8);
        string name = reader.ReadString();
        var preset = new PlayerSkillTreePreset { name = name[..Math.Min(name.Length, MostLetters)] };
        int count = reader.ReadInt32();
        if (count < 0)
            throw new FormatException($"negative entry count {count}.");
        for (int i = 0; i < count; i++)
            preset.levelsByIndex[reader.ReadInt32()] = reader.ReadInt32();
        return preset;
    }
}

public partial class PlayerSkillTreeData
{
    /// <summary>Adds a preset from somebody's code. Its id, or -1 after a line in the log.</summary>
    /// <param name="setAsActive">The preset is cut down to what the player can pay, and used at once.</param>
    public int ImportPreset(string? encoded, bool setAsActive)
    {
        if (presets.Count >= MaxPresetCount)
            return Fail($"Preset limit reached ({MaxPresetCount}).");
        if (string.IsNullOrEmpty(encoded))
            return Fail("Decode/Parse error: input is null or empty.");
        string step = "Decode/Parse error: ";
        int id = Enumerable.Range(0, MaxPresetCount).First(i => !presets.ContainsKey(i));
        try
        {
            var preset = PlayerSkillTreePreset.Decode(encoded);
            step = "Budget clamp error: ";
            if (setAsActive)
                ClampPresetToBudget(preset, playerEarnedSoulGems);
            step = "Verify error: ";
            ValidatePreset(preset);
            presets[id] = preset;
        }
        catch (Exception e)
        {
            return Fail(step + e.Message);
        }
        if (setAsActive)
        {
            activePresetId = id;
            OnPresetChangedTrigger();
        }
        return id;

        static int Fail(string reason)
        {
            Log.Error("ImportFailed! " + reason);
            return -1;
        }
    }
}
