using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Engine.Desktop;

/// <summary>The complete code of a shader: a file of this folder, with the files that it includes, its features, and constants from C# code.</summary>
internal sealed class ShaderSource
{
    private const string Include = "#include \"", Version = "#version ";

    /// <summary>Constants from C# code, with the same names as there. All shaders can use them.</summary>
    private static readonly string[] constants =
    [
        $"const int MaxLamps = {Lamps.Max}, Tones = {ToneMap.Tones}, MaxNumber = {ToneMap.MaxNumber};",
        $"const int {string.Join(", ", Enum.GetValues<Tone>().Take(ToneMap.Tones).Select(static tone => $"{tone} = {(int)tone}"))};",
        $"const vec2 Stones[{BrushTextures.Stones.Length}] = vec2[]({string.Join(", ", BrushTextures.Stones.Select(static stone =>
            string.Create(CultureInfo.InvariantCulture, $"vec2({stone.X / BrushTextures.StonesAcross:F4}, {stone.Y / BrushTextures.StonesAcross:F4})")))});",
    ];

    private readonly StringBuilder code = new();

    /// <summary>The file and line that each line of the code comes from.</summary>
    private readonly List<string> origins = [];

    /// <param name="features">Names to define in the shader, which tests them with <c>#ifdef</c>.</param>
    public ShaderSource(string file, string[] features) => Add(file, features);

    public string Code => code.ToString();

    /// <summary>Replaces the line numbers in a message of the graphics driver by file names and lines. Drivers write line 12 as 0:12 or 0(12).</summary>
    public string Locate(string message) => Regex.Replace(
        message, @"\b0(?::(?<line>\d+)|\((?<line>\d+)\))",
        match => origins.ElementAtOrDefault(int.Parse(match.Groups["line"].ValueSpan, CultureInfo.InvariantCulture) - 1) ?? match.Value);

    /// <summary>Returns the lines of a file in this folder.</summary>
    public static IEnumerable<string> ReadLines(string file)
    {
        using var stream = typeof(ShaderSource).Assembly.GetManifestResourceStream(file) ?? throw new FileNotFoundException($"There is no shader {file}.");
        using var reader = new StreamReader(stream);
        while (reader.ReadLine() is { } line)
            yield return line;
    }

    private void Add(string file, string[] features)
    {
        foreach (var (index, text) in ReadLines(file).Index())
        {
            if (text.StartsWith(Include, StringComparison.Ordinal))
            {
                Add(text[Include.Length..].TrimEnd('"'), features);
                continue;
            }
            Append(text);
            // Nothing may precede the version.
            if (text.StartsWith(Version, StringComparison.Ordinal))
                foreach (string added in features.Select(static feature => "#define " + feature).Concat(constants))
                    Append(added);

            void Append(string text)
            {
                code.Append(text).Append('\n');
                origins.Add($"{file}:{index + 1}");
            }
        }
    }
}
