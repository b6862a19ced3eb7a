using Engine.Desktop;

namespace Desktop.Tests;

public class ShaderTests
{
    /// <summary>Also compiles code that only a few places in the game use.</summary>
    [PictureFact]
    public void All_shaders_compile()
    {
        var (exitCode, output) = Compile();
        Assert.True(exitCode == 0, output);
    }

    /// <summary>Breaks a function by defining its name as something else.</summary>
    [PictureFact]
    public void Error_in_included_file_is_reported_with_its_line()
    {
        var (exitCode, output) = Compile("hazeAt 1");
        Assert.Equal(1, exitCode);
        int line = Array.FindIndex(new ShaderSource("Haze.glsl", []).Code.Split('\n'), static line => line.StartsWith("float hazeAt")) + 1;
        Assert.Contains($"Haze.glsl:{line}", output);
    }

    /// <summary>The other tests only use the driver of this computer.</summary>
    [Theory]
    [InlineData("0:1(10): error: syntax error", "Depth.frag:1(10): error: syntax error")]
    [InlineData("0(1) : error C0000: syntax error", "Depth.frag:1 : error C0000: syntax error")]
    [InlineData("ERROR: 0:1: 'x' : undeclared identifier", "ERROR: Depth.frag:1: 'x' : undeclared identifier")]
    [InlineData("ERROR: 0:9999: '' : syntax error", "ERROR: 0:9999: '' : syntax error")]
    public void Lines_are_found_in_messages_of_all_drivers(string message, string expected) =>
        Assert.Equal(expected, new ShaderSource("Depth.frag", []).Locate(message));

    [Fact]
    public void Names_that_only_shaders_or_only_code_know_are_reported()
    {
        ShaderNames.CheckShaders();
        Assert.Empty(Errors());
        ShaderNames.CheckUniform("float", "waterline");
        ShaderNames.CheckUniform("float", "waterlin");
        ShaderNames.CheckUniform("vec2", "waterline");
        ShaderNames.CheckShader("New.frag", ["uniform vec4 tones[Tones], tonez;", "#if defined(PAINTED) && !defined(PAINTD)"]);
        Assert.Equal(
            [
                "No shader has the uniform `float waterlin`. Did you mean `float waterline`?",
                "No shader has the uniform `vec2 waterline`.",
                "New.frag:1: No C# code sets the uniform `tonez`. Did you mean `tones`?",
                "New.frag:2: No C# code sets the feature `PAINTD`. Did you mean `PAINTED`?",
            ],
            Errors());

        static IEnumerable<string> Errors() => Log.Entries.Where(static entry => entry.Text.Contains(" the uniform ") || entry.Text.Contains(" the feature "))
            .Select(static entry => entry.Text);
    }

    private static (int ExitCode, string Output) Compile(params string[] features) => Program.Run([], ["shaders", .. features], program: "Desktop.Tests.dll");

    /// <summary>Compiles all shaders with different combinations of their features. Returns 1 if that fails. This runs in a separate process.</summary>
    /// <param name="added">Additional features for all shaders.</param>
    public static int CompileAll(string[] added)
    {
        bool hasErrors = false;
        Log.Written += (level, text) =>
        {
            hasErrors |= level == LogLevel.Error;
            Console.WriteLine(text);
        };
        if (!GameWindow.Open("Shaders", (480, 480)))
            return 1;
        string[] files = typeof(ShaderSource).Assembly.GetManifestResourceNames();
        foreach (string fragment in files.Where(static file => file.EndsWith(".frag")))
        {
            string vertex = Path.ChangeExtension(fragment, ".vert");
            if (!files.Contains(vertex))
                vertex = "FullScreen.vert";
            string code = new ShaderSource(vertex, []).Code + new ShaderSource(fragment, []).Code;
            string[] features = [.. ShaderNames.FeatureTest().Matches(code).Select(static match => match.Groups[1].Value).Distinct()];
            string[][] combinations = [[], features, .. features.Select(static one => new[] { one }), .. features.Select(one => features.Except([one]).ToArray())];
            foreach (string[] combination in combinations)
                _ = new ShaderProgram(vertex, fragment, [.. combination, .. added]);
        }
        return hasErrors ? 1 : 0;
    }
}
