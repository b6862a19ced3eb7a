using System.Diagnostics;
using SkiaSharp;

namespace Desktop.Tests;

/// <summary>Needs a display, or xvfb-run on a machine without one.</summary>
public sealed class PictureFactAttribute : FactAttribute
{
    public PictureFactAttribute()
    {
        if (!Program.CanDraw)
            Skip = "Neither a display nor xvfb-run.";
    }
}

/// <summary>The real program, started as a player or engineer starts it.</summary>
internal static class Program
{
    private static readonly bool hasDisplay = !OperatingSystem.IsLinux() || Environment.GetEnvironmentVariable("DISPLAY") is { Length: > 0 };

    public static bool CanDraw => hasDisplay
        || (Environment.GetEnvironmentVariable("PATH") ?? "").Split(':').Any(folder => File.Exists(Path.Combine(folder, "xvfb-run")));

    public static (int ExitCode, string Output) Run(params string[] arguments)
    {
        // The program's own exit code is written out: xvfb-run sometimes ends with one of its own when it tidies up.
        const string told = "exit code of the program: ";
        string[] start = hasDisplay ? ["dotnet"] : ["xvfb-run", "-a", "-s", "-screen 0 1280x1024x24", "sh", "-c", $"\"$@\"; echo \"{told}$?\"", "sh", "dotnet"];
        var info = new ProcessStartInfo(start[0], [.. start[1..], Path.Combine(AppContext.BaseDirectory, "Desktop.dll"), .. arguments])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        // Most of the world writes 1,5.
        info.Environment["LC_ALL"] = "de_DE.UTF-8";
        using var process = Process.Start(info)!;
        var output = process.StandardOutput.ReadToEndAsync();
        var errors = process.StandardError.ReadToEndAsync();
        if (!process.WaitForExit(TimeSpan.FromMinutes(2)))
            process.Kill(entireProcessTree: true);
        process.WaitForExit();
        int at = output.Result.LastIndexOf(told, StringComparison.Ordinal);
        return (at < 0 ? process.ExitCode : int.Parse(output.Result.AsSpan(at + told.Length)), output.Result + errors.Result);
    }
}

public class PictureTests
{
    private static readonly string picture = Path.Combine(AppContext.BaseDirectory, "picture.png");

    /// <summary>
    /// Mirroring and the turn of triangles show in one look: right must be right, and the near side must be seen, not the far one from within.
    /// </summary>
    [PictureFact]
    public void From_behind_someone_who_faces_forward_a_box_at_his_right_is_on_the_right()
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
        Assert.Equal("blue", Strongest(bitmap.GetPixel(200, 200)));
        // At 8 units a unit is about 62 pixels wide.
        Assert.Equal("green", Strongest(bitmap.GetPixel(287, 200)));
        Assert.NotEqual("green", Strongest(bitmap.GetPixel(113, 200)));
    }

    [PictureFact]
    public void Through_a_pane_one_sees_what_lies_behind()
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

    /// <summary>An arrow that shows the way, say; its own camera may stand anywhere.</summary>
    [PictureFact]
    public void What_lies_in_front_of_everything_is_seen_through_a_wall()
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
        Assert.Equal("green", Strongest(bitmap.GetPixel(200, 200)));
        Assert.Equal("red", Strongest(bitmap.GetPixel(270, 200)));
    }

    [PictureFact]
    public void What_is_large_fades_as_a_whole_before_the_hero_and_stays_whole_beside_him()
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

        // A side of it, far from where the hero stands.
        using var bitmap = View("Tower", after: "2");
        Assert.Equal("blue", Strongest(bitmap.GetPixel(270, 270)));
        // The corner next to him.
        Assert.Equal("red", Strongest(bitmap.GetPixel(165, 212)));
        // Slim, and before the middle of him.
        Assert.NotEqual("green", Strongest(bitmap.GetPixel(198, 80)));
    }

    /// <summary>Rings, bars and signs hang on one canvas, and the world is wide; the camera may almost touch one.</summary>
    [PictureFact]
    public void What_hangs_in_the_world_is_seen_wherever_its_canvas_is()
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
        Assert.Equal("green", Strongest(bitmap.GetPixel(200, 200)));
        Assert.NotEqual("red", Strongest(bitmap.GetPixel(250, 200)));
    }

    [PictureFact]
    public void A_fire_fades_with_its_tower()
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
        Assert.NotEqual("red", Strongest(bitmap.GetPixel(270, 270)));
    }

    /// <summary>The dark behind a window reaches to both sides of the widest displays: it is painted small and shown large.</summary>
    [PictureFact]
    public void A_panel_of_many_screens_covers_them()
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

    /// <summary>A land of one region needs less of them.</summary>
    [PictureFact]
    public void Shaders_do_not_write_numbers_as_the_player_does()
    {
        Write("scenes/TwoLands.xml", """
            <Scene>
              <SceneLook name="Look" fog="false"/>
              <Object name="Camera" position="0 5 -8"><GameCamera/></Object>
              <Terrain name="Land" size="60 60" hills="0"><Regions><Region land="Gloomwood" outline="0 -30, 30 -30, 30 30, 0 30"/></Regions></Terrain>
            </Scene>
            """);

        // Pictures have a culture of their own.
        Assert.DoesNotContain("SHADER", Program.Run("--view", "TwoLands", "--play", "wait 0.3").Output);
    }

    [PictureFact]
    public void A_view_that_logs_an_error_ends_with_exit_code_1()
    {
        var (exitCode, output) = Program.Run("--view", "Wolff", "--shot", picture, "--after", "0.1");
        Assert.Equal(1, exitCode);
        Assert.Contains("Did you mean `Wolf`?", output);
    }

    /// <summary>The program's own picture of a scene.</summary>
    private static SKBitmap View(string scene, string after = "0.3")
    {
        // The least size of the game's window: a desktop would make a smaller one that high, and not that wide.
        var (exitCode, output) = Program.Run("--view", scene, "--shot", picture, "--after", after, "--size", "480x480");
        Assert.True(exitCode == 0, output);
        using var whole = SKBitmap.Decode(picture);
        return whole.Resize(new SKSizeI(400, 400), SKSamplingOptions.Default);
    }

    private static string Strongest(SKColor color) =>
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
