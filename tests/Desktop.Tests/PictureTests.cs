using System.Diagnostics;
using SkiaSharp;

namespace Desktop.Tests;

/// <summary>A test that draws pictures. It is skipped if there is neither a display nor xvfb-run. In CI, it fails instead.</summary>
public sealed class PictureFactAttribute : FactAttribute
{
    public PictureFactAttribute()
    {
        if (!Program.CanDraw && Environment.GetEnvironmentVariable("CI") != "true")
            Skip = "This test needs a display or xvfb-run.";
    }
}

/// <summary>Runs the real program in a separate process.</summary>
internal static class Program
{
    private static readonly bool hasDisplay = !OperatingSystem.IsLinux() || Environment.GetEnvironmentVariable("DISPLAY") is { Length: > 0 };

    public static bool CanDraw => hasDisplay
        || (Environment.GetEnvironmentVariable("PATH") ?? "").Split(':').Any(folder => File.Exists(Path.Combine(folder, "xvfb-run")));

    public static (int ExitCode, string Output) Run(params string[] arguments) => Run([], arguments);

    /// <param name="variables">Additional environment variables.</param>
    /// <param name="folder">Folder of the program, or null for the one of the tests.</param>
    public static (int ExitCode, string Output) Run(
        Dictionary<string, string> variables, string[] arguments, string? folder = null, string program = "Desktop.dll")
    {
        // Print the program's exit code, because xvfb-run sometimes returns a different one when its cleanup fails.
        const string exitCodePrefix = "exit code of the program: ";
        string[] start = hasDisplay || variables.ContainsKey("DISPLAY")
            ? ["dotnet"]
            : ["xvfb-run", "-a", "-s", "-screen 0 1280x1024x24", "sh", "-c", $"\"$@\"; echo \"{exitCodePrefix}$?\"", "sh", "dotnet"];
        var info = new ProcessStartInfo(start[0], [.. start[1..], Path.Combine(folder ?? AppContext.BaseDirectory, program), .. arguments])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        // Use a language that writes 1.5 as 1,5, to find places that depend on the number format.
        info.Environment["LC_ALL"] = "de_DE.UTF-8";
        foreach (var (name, value) in variables)
            info.Environment[name] = value;
        using var process = Process.Start(info)!;
        var output = process.StandardOutput.ReadToEndAsync();
        var errors = process.StandardError.ReadToEndAsync();
        if (!process.WaitForExit(TimeSpan.FromMinutes(2)))
            process.Kill(entireProcessTree: true);
        process.WaitForExit();
        int position = output.Result.LastIndexOf(exitCodePrefix, StringComparison.Ordinal);
        return (position < 0 ? process.ExitCode : int.Parse(output.Result.AsSpan(position + exitCodePrefix.Length)), output.Result + errors.Result);
    }
}

public class PictureTests
{
    private static readonly string picture = Path.Combine(AppContext.BaseDirectory, "picture.png");

    /// <summary>
    /// Looks at a guard from behind. The box to his right must be on the right of the picture, and his blue back must be visible instead of his red front.
    /// </summary>
    [PictureFact]
    public void Picture_is_not_mirrored_and_shows_front_faces()
    {
        Write("models/Guard.xml", """
            <Model>
              <Bone name="Hips" at="0 0.5 0">
                <Box at="0 1 0.3" size="1 2 0.2" color="#ff0000"/>
                <Box at="0 1 -0.3" size="1 2 0.2" color="#0000ff"/>
              </Bone>
            </Model>
            """);
        Write("models/GreenBox.xml", """<Model><Bone name="Root" at="0 0 0"><Box at="0 1 0" size="1 2 1" color="#00ff00"/></Bone></Model>""");
        Write("scenes/FromBehind.xml", """
            <Scene>
              <SceneLook name="Look" fog="false"/>
              <Object name="Sun" rotation="30 0 0"><Sun/></Object>
              <Object name="Camera" position="0 1 -8"><GameCamera/></Object>
              <Object name="Guard"><Skeleton model="Guard"/><SkinnedRenderer/></Object>
              <Object name="Box" position="1.4 0 0"><MeshRenderer model="GreenBox"/></Object>
            </Scene>
            """);

        using var bitmap = View("FromBehind");
        Assert.Equal("blue", DominantColor(bitmap.GetPixel(200, 200)));
        // At a distance of 8 units, one unit is about 62 pixels wide.
        Assert.Equal("green", DominantColor(bitmap.GetPixel(287, 200)));
        Assert.NotEqual("green", DominantColor(bitmap.GetPixel(113, 200)));
    }

    [PictureFact]
    public void Objects_are_visible_through_transparent_ones()
    {
        Write("models/WhiteBox.xml", """<Model><Bone name="Root" at="0 0 0"><Box at="0 0 0" size="2 2 0.2" color="#ffffff"/></Bone></Model>""");
        Write("scenes/Pane.xml", """
            <Scene>
              <SceneLook name="Look" fog="false"/>
              <Object name="Sun" rotation="30 0 0"><Sun/></Object>
              <Object name="Camera" position="0 0 -8"><GameCamera/></Object>
              <Object name="Behind" position="-1 0 2"><MeshRenderer model="WhiteBox" material="#00ff00"/></Object>
              <Object name="Pane"><MeshRenderer model="WhiteBox" material="#ff000080"/></Object>
            </Scene>
            """);

        using var bitmap = View("Pane");
        var both = bitmap.GetPixel(180, 200);
        Assert.True(both is { Red: > 80, Green: > 80, Blue: < 60 }, both.ToString());
    }

    /// <summary>Quest arrows, for example, use this layer. The position of the overlay camera must not matter.</summary>
    [PictureFact]
    public void Objects_of_front_layer_are_visible_through_walls()
    {
        Write("models/RedWall.xml", """<Model><Bone name="Root" at="0 0 0"><Box at="0 0 0" size="4 4 0.2" color="#ff0000"/></Bone></Model>""");
        Write("models/GreenSign.xml", """<Model><Bone name="Root" at="0 0 0"><Box at="0 0 0" size="1 1 0.2" color="#00ff00"/></Bone></Model>""");
        Write("scenes/Wall.xml", """
            <Scene>
              <SceneLook name="Look" fog="false"/>
              <Object name="Sun" rotation="30 0 0"><Sun/></Object>
              <Object name="Camera" position="0 0 -8"><GameCamera/></Object>
              <Object name="Other" position="90 0 0"><GameCamera role="Overlay"/></Object>
              <Object name="Wall"><MeshRenderer model="RedWall"/></Object>
              <Object name="Sign" position="0 0 3" layer="RenderFront0"><MeshRenderer model="GreenSign"/></Object>
            </Scene>
            """);

        using var bitmap = View("Wall");
        Assert.Equal("green", DominantColor(bitmap.GetPixel(200, 200)));
        Assert.Equal("red", DominantColor(bitmap.GetPixel(270, 200)));
    }

    [PictureFact]
    public void Large_objects_fade_completely_if_they_hide_hero()
    {
        Write("models/RedHouse.xml", """<Model><Bone name="Root" at="0 0 0"><Box at="0 2.5 0" size="6 5 6" color="#a00000"/></Bone></Model>""");
        Write("models/RedTower.xml", """<Model><Bone name="Root" at="0 0 0"><Box at="0 5 0" size="6 10 6" color="#a00000"/></Bone></Model>""");
        Write("models/GreenPost.xml", """<Model><Bone name="Root" at="0 0 0"><Box at="0 4.5 0" size="0.4 9 0.4" color="#00a000"/></Bone></Model>""");
        Write("models/BlueFloor.xml", """<Model><Bone name="Root" at="0 0 0"><Box at="0 0 0" size="60 0.2 60" color="#0000ff"/></Bone></Model>""");
        Write("scenes/Tower.xml", """
            <Scene>
              <SceneLook name="Look" fog="false"/>
              <Object name="Sun" rotation="52 20 0"><Sun shadows="false"/></Object>
              <Object name="Start"><TestGround withLanding="false"/></Object>
              <Terrain name="Land" size="60 60" hills="0"/>
              <Object name="Floor"><MeshRenderer model="BlueFloor"/></Object>
              <Object name="Tower" position="7 0 -7"><MeshRenderer model="RedTower"/></Object>
              <Object name="House" position="0.35 0 -7.4"><MeshRenderer model="RedHouse"/></Object>
              <Object name="Post" position="1.5 0 -1.5"><MeshRenderer model="GreenPost"/></Object>
            </Scene>
            """);

        // The tower also fades where it doesn't cover the hero.
        using var bitmap = View("Tower", after: "2");
        Assert.Equal("blue", DominantColor(bitmap.GetPixel(270, 270)));
        // The house next to the hero doesn't fade.
        Assert.Equal("red", DominantColor(bitmap.GetPixel(165, 212)));
        // The post fades although it is thin, because it covers the middle of the hero.
        Assert.NotEqual("green", DominantColor(bitmap.GetPixel(198, 80)));
    }

    /// <summary>
    /// All rings, bars and signs in the world belong to one canvas, which can be far away from them. One image is so close to the camera that it could cause
    /// errors.
    /// </summary>
    [PictureFact]
    public void Images_in_world_are_visible_far_from_their_canvas()
    {
        Write("scenes/Signs.xml", """
            <Scene>
              <SceneLook name="Look" fog="false"/>
              <Object name="Camera" position="0 0 92"><GameCamera/></Object>
              <Canvas name="Signs" kind="World" order="World" isScattered="true">
                <Image name="Ahead" at="0 0" position="0 0 100" size="1 1" color="#00ff00"/>
                <Image name="Behind" at="0 0" position="0 0 84" size="4 4" color="#ff0000"/>
                <Image name="AtTheEye" at="0 0" position="2 0 92.0001" size="1 1" icon="Star"/>
              </Canvas>
            </Scene>
            """);

        using var bitmap = View("Signs");
        Assert.Equal("green", DominantColor(bitmap.GetPixel(200, 200)));
        Assert.NotEqual("red", DominantColor(bitmap.GetPixel(250, 200)));
    }

    [PictureFact]
    public void Fire_fades_together_with_its_tower()
    {
        Write("models/GreenTower.xml", """<Model><Bone name="Root" at="0 0 0"><Box at="0 5 0" size="6 10 6" color="#00a000"/></Bone></Model>""");
        Write("scenes/Beacon.xml", """
            <Scene>
              <SceneLook name="Look" fog="false"/>
              <Object name="Sun" rotation="52 20 0"><Sun shadows="false"/></Object>
              <Object name="Start"><TestGround withLanding="false"/></Object>
              <Terrain name="Land" size="60 60" hills="0"/>
              <Object name="Tower" position="7 0 -7">
                <MeshRenderer model="GreenTower"/>
                <Object name="Fire" position="0 5 0"><ParticleSystem rate="2" life="1" size="9" speed="0" picture="Solid" color="#ff0000"/></Object>
              </Object>
            </Scene>
            """);

        using var bitmap = View("Beacon", after: "2");
        Assert.NotEqual("red", DominantColor(bitmap.GetPixel(270, 270)));
    }

    /// <summary>The dark background of a window must cover even the widest displays. It is drawn at a smaller size and then enlarged.</summary>
    [PictureFact]
    public void Very_wide_panel_covers_whole_screen()
    {
        Write("scenes/WidePanel.xml", """
            <Scene>
              <SceneLook name="Look" fog="false"/>
              <Object name="Camera" position="0 0 0"><GameCamera/></Object>
              <Canvas name="Signs" order="Main">
                <Image at="0 0" anchor="Fill" color="#00ff00"/>
                <Image name="Wide" anchor="Fill" insets="-8000 0 -8000 0" panel="Night" color="#ff0000"/>
              </Canvas>
            </Scene>
            """);

        using var bitmap = View("WidePanel");
        Assert.InRange(bitmap.GetPixel(200, 200).Green, 100, 220);
    }

    /// <summary>The panel is lighter on the left. Its left half is outside the window.</summary>
    [PictureFact]
    public void Panel_wider_than_window_is_painted_completely()
    {
        Write("scenes/WideRail.xml", """
            <Scene>
              <SceneLook name="Look" fog="false"/>
              <Object name="Camera" position="0 0 0"><GameCamera/></Object>
              <Canvas name="Signs" order="Main"><Image anchor="Fill" insets="-2000 0 0 0" panel="PageRail"/></Canvas>
            </Scene>
            """);

        using var bitmap = View("WideRail", size: "960x960");
        Assert.InRange(bitmap.GetPixel(390, 200).Red, 70, 85);
    }

    /// <summary>The terrain has several regions, so that its shader contains more numbers.</summary>
    [PictureFact]
    public void Shaders_do_not_use_number_format_of_player()
    {
        Write("scenes/TwoLands.xml", """
            <Scene>
              <SceneLook name="Look" fog="false"/>
              <Object name="Camera" position="0 5 -8"><GameCamera/></Object>
              <Terrain name="Land" size="60 60" hills="0"><Regions><Region land="Gloomwood" outline="0 -30, 30 -30, 30 30, 0 30"/></Regions></Terrain>
            </Scene>
            """);

        // Don't use --shot here, because it always uses the same number format.
        Assert.DoesNotContain("SHADER", Program.Run("--view", "TwoLands", "--play", "wait 0.3").Output);
    }

    [PictureFact]
    public void View_with_errors_ends_with_exit_code_1()
    {
        var (exitCode, output) = Program.Run("--view", "Wolff", "--shot", picture, "--after", "0.1");
        Assert.Equal(1, exitCode);
        Assert.Contains("Did you mean `Wolf`?", output);
    }

    /// <summary>Without this extension, drivers require a texture for colors even where only the depth is drawn.</summary>
    [PictureFact]
    public void Old_drivers_can_draw_shadows()
    {
        Write("scenes/Sunny.xml", """<Scene><Object name="Sun"><Sun/></Object><Object name="Camera"><GameCamera/></Object></Scene>""");

        var (_, output) = Program.Run(
            new() { ["MESA_EXTENSION_OVERRIDE"] = "-GL_ARB_ES2_compatibility" }, ["--view", "Sunny", "--shot", picture, "--after", "0.1"]);
        Assert.DoesNotContain("without shadows", output);
    }

    /// <summary>Only Mesa, a graphics driver for Linux, can pretend to be outdated.</summary>
    [PictureFact]
    public void Outdated_driver_is_reported_instead_of_crashing()
    {
        if (!OperatingSystem.IsLinux())
            return;

        var (exitCode, output) = Program.Run(
            new() { ["__GLX_VENDOR_LIBRARY_NAME"] = "mesa", ["MESA_GL_VERSION_OVERRIDE"] = "2.1" }, ["--view", "Wolf", "--shot", picture]);
        Assert.Equal(1, exitCode);
        Assert.Contains("needs a desktop with OpenGL 3.3", output);
    }

    [PictureFact]
    public void Missing_window_library_is_reported_instead_of_crashing()
    {
        if (!OperatingSystem.IsLinux())
            return;

        // A copy of the program that contains only .NET code.
        var copy = Directory.CreateTempSubdirectory();
        foreach (string file in Directory.GetFiles(AppContext.BaseDirectory))
            File.Copy(file, Path.Combine(copy.FullName, Path.GetFileName(file)));
        var (exitCode, output) = Program.Run([], ["--view", "Wolf", "--shot", picture], copy.FullName);
        copy.Delete(recursive: true);
        Assert.Equal(1, exitCode);
        Assert.Contains("window library can't be loaded", output);
    }

    [Fact]
    public void Missing_display_is_reported()
    {
        if (OperatingSystem.IsLinux())
            Assert.Contains("install XWayland", Program.Run(new() { ["DISPLAY"] = "" }, ["--view", "Wolf", "--shot", picture]).Output);
    }

    /// <summary>Takes a screenshot of a scene.</summary>
    /// <param name="size">By default, the minimum size of the window. A desktop could change the shape of a smaller one.</param>
    private static SKBitmap View(string scene, string after = "0.3", string size = "480x480")
    {
        var (exitCode, output) = Program.Run("--view", scene, "--shot", picture, "--after", after, "--size", size);
        Assert.True(exitCode == 0, output);
        using var original = SKBitmap.Decode(picture);
        return original.Resize(new SKSizeI(400, 400), SKSamplingOptions.Default);
    }

    private static string DominantColor(SKColor color) =>
        color.Red > color.Green + 40 && color.Red > color.Blue + 40 ? "red"
        : color.Green > color.Red + 40 && color.Green > color.Blue + 40 ? "green"
        : color.Blue > color.Red + 40 && color.Blue > color.Green + 40 ? "blue"
        : color.ToString();

    private static void Write(string file, string text)
    {
        string path = Path.Combine(AppContext.BaseDirectory, "content", file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }
}
