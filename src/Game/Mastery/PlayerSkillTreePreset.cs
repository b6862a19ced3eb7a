using System.Text;

namespace Game;

/// <summary>A distribution of points in the skill tree. Players can share presets as text codes.</summary>
public class PlayerSkillTreePreset
{
    /// <summary>Maximum number of characters in a preset's name.</summary>
    public const int MaxNameLength = 24;

    public string name = "";

    /// <summary>Points by node index.</summary>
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

    /// <summary>Reads a preset from a code. It may come from another player, so check the preset against the rules of the tree afterwards.</summary>
    /// <exception cref="FormatException">The code isn't valid Base64, or contains a negative count.</exception>
    internal static PlayerSkillTreePreset Decode(string code)
    {
        // Copied text may contain line breaks.
        string text = string.Concat(code.Where(static character => !char.IsWhiteSpace(character))).Replace('-', '+').Replace('_', '/');
        text += (text.Length % 4) switch { 2 => "==", 3 => "=", _ => "" };
        using var reader = new BinaryReader(new MemoryStream(Convert.FromBase64String(text)), Encoding.UTF8);
        string name = reader.ReadString();
        var preset = new PlayerSkillTreePreset { name = name[..Math.Min(name.Length, MaxNameLength)] };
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
    /// <summary>Adds a preset from a code. Returns its id, or logs the reason and returns -1 if this fails.</summary>
    /// <param name="setAsActive">Whether to limit the preset to the player's soul gems and activate it.</param>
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
