using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Text.RegularExpressions;

namespace Engine.Desktop;

/// <summary>
/// Reports uniforms and features that only the shaders or only C# code know, for example because a name is misspelled. Graphics drivers ignore them. This
/// class compares the source texts. Asking the driver isn't reliable, because each driver removes different unused uniforms.
/// </summary>
internal static unsafe partial class ShaderNames
{
    /// <summary>Types and names of the uniforms in all shaders, such as "float time".</summary>
    private static readonly HashSet<string> uniforms = [];

    /// <summary>Names of uniforms and features in the C# code of this project. Also contains all its other string literals.</summary>
    private static readonly HashSet<string> namesInCode =
        [.. FindStrings(), .. Enum.GetNames<WorldRenderer.LandFeatures>().Select(static feature => feature.ToUpperInvariant())];

    /// <summary>Reports the uniforms and features of all shaders that C# code never sets. Only the first call has an effect.</summary>
    public static void CheckShaders()
    {
        if (uniforms.Count > 0)
            return;
        foreach (string file in typeof(ShaderNames).Assembly.GetManifestResourceNames())
            CheckShader(file, ShaderSource.ReadLines(file));
    }

    internal static void CheckShader(string file, IEnumerable<string> lines)
    {
        foreach (var (index, line) in lines.Index())
        {
            if (Uniform().Match(line) is { Success: true, Groups: [_, var type, var names] })
                foreach (Capture name in names.Captures)
                {
                    uniforms.Add($"{type} {name}");
                    Check("uniform", name.Value);
                }
            foreach (Match test in FeatureTest().Matches(line))
                Check("feature", test.Groups[1].Value);

            void Check(string kind, string name)
            {
                if (!namesInCode.Contains(name))
                    Log.Error($"{file}:{index + 1}: No C# code sets the {kind} `{name}`.{Nearest.Hint(name, namesInCode)}");
            }
        }
    }

    /// <summary>Reports a uniform that C# code sets, unless a shader has one with this type and name.</summary>
    public static void CheckUniform(string type, string name)
    {
        string uniform = $"{type} {name}";
        if (uniforms.Contains(uniform))
            return;
        Log.Error($"No shader has the uniform `{uniform}`.{Nearest.Hint(uniform, uniforms)}");
        // Report it only once.
        uniforms.Add(uniform);
    }

    private static List<string> FindStrings()
    {
        // This always succeeds, because the assembly wasn't created at run time.
        typeof(ShaderNames).Assembly.TryGetRawMetadata(out byte* data, out int length);
        var reader = new MetadataReader(data, length);
        var found = new List<string>();
        for (var next = reader.GetNextHandle(default(UserStringHandle)); !next.IsNil; next = reader.GetNextHandle(next))
            found.Add(reader.GetUserString(next));
        return found;
    }

    [GeneratedRegex(@"^\s*uniform\s+(\w+)(?:\s+(\w+)(?:\[\w+\])?\s*[,;])+")]
    private static partial Regex Uniform();

    /// <summary>Finds the features that a line tests. Their names are in the first group.</summary>
    [GeneratedRegex(@"(?:#ifn?def |defined\()(\w+)")]
    public static partial Regex FeatureTest();
}
