using System.Numerics;

namespace Engine.Tests.Cameras;

public class CameraTests
{
    private readonly GameCamera camera;

    public CameraTests()
    {
        GameLoop.Reset();
        Screen.Resize(540, 960);
        camera = SceneObject.Create("Main Camera").Add<GameCamera>();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Ray_through_the_screen_position_of_a_point_hits_that_point(bool orthographic)
    {
        camera.IsOrthographic = orthographic;
        camera.Transform.SetPose(new(8, 13, -8), Rotations.FromEuler(48, -45, 0));
        var point = new Vector3(1, 0.5f, 2);

        var onScreen = camera.ToScreen(point);
        var (origin, direction) = camera.RayAt(new(onScreen.X, onScreen.Y));

        Assert.True(Vector3.Cross(point - origin, direction).Length() < 0.001f);
        // Points to the right in the world are to the right on the screen, and higher points are higher.
        Assert.True(camera.ToScreen(point + camera.Transform.Right).X > onScreen.X);
        Assert.True(camera.ToScreen(point + camera.Transform.Up).Y > onScreen.Y);
        Assert.True(camera.ToScreen(camera.Transform.Position - camera.Transform.Forward).Z < 0);
    }

    /// <summary>The screen shows x coordinates from -3 to 3. Text that is too far outside stays where it is.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(2.5, 1.88)]
    [InlineData(-4, -1.88)]
    [InlineData(-9, -9)]
    public void Text_near_the_edge_of_the_screen_is_moved_completely_into_view(float speakerX, float textX)
    {
        camera.IsOrthographic = true;
        camera.OrthographicSize = 3 * 960 / 540f;
        Assert.Equal(textX, WorldLabel.InPicture(camera, new(speakerX, 0, 10), width: 2).X, 0.01f);
    }

    [Fact]
    public void Text_that_is_wider_than_the_window_wraps()
    {
        var label = SceneObject.Create("Words").Add<WorldLabel>();
        label.StaysInPicture = true;
        label.Text = "He yawned, and pushed a ring at you. That means thanks.";
        label.Transform.Position = new(0, 0, 10);
        GameLoop.Step(0.02);
        Assert.InRange(2 * label.HalfSize.X * camera.PixelsOfUnit(label.Transform.Position), 0.8f * Screen.Width, Screen.Width);
    }

    [Theory]
    [InlineData(10, 1)]
    [InlineData(30, 1.39)]
    [InlineData(100, 1.6)]
    public void Distant_text_is_enlarged_in_windows_with_few_pixels(float distance, float growth)
    {
        Screen.Resize(1366, 700);
        var label = SceneObject.Create("Name").Add<WorldLabel>();
        label.Transform.Position = new(0, 0, distance);
        float before = label.Label!.Transform.LocalScale.X;
        GameLoop.Step(0.02);
        Assert.Equal(growth, label.Label.Transform.LocalScale.X / before, 0.02f);
    }

    [Theory]
    [InlineData(70, 1)]
    [InlineData(100, 0)]
    public void Distant_text_disappears_in_the_haze(float distance, float opacity)
    {
        var label = SceneObject.Create("Name").Add<WorldLabel>();
        label.Transform.Position = new(0, 0, distance);
        GameLoop.Step(0.02);
        Assert.Equal(opacity, label.Label!.Color.A);
    }

    [Theory]
    [InlineData(0.09f, 1)]
    [InlineData(0.15f, 0)]
    public void Text_disappears_where_the_interface_would_cover_it(float topMargin, float opacity)
    {
        camera.IsOrthographic = true;
        var label = SceneObject.Create("Name").Add<WorldLabel>();
        label.FadesAtTop = true;
        label.TopMargin = topMargin;
        label.Transform.Position = new(0, (0.87f - 0.5f) * 2 * camera.OrthographicSize, 10);
        GameLoop.Step(0.02);
        Assert.Equal(opacity, label.Label!.Color.A);
    }

    [Fact]
    public void Camera_with_the_highest_priority_is_blended_in_and_follows_its_target()
    {
        var hero = SceneObject.Create("Hero");
        var near = Virtual("Default", priority: 1);
        var far = Virtual("Win", priority: 0);
        near.Follow = hero.Transform;
        far.Transform.Position = new(0, 50, 0);
        GameLoop.Step(0.02);
        Assert.Equal(near.Offset, camera.Transform.Position);

        hero.Transform.Position = new(5, 0, 0);
        GameLoop.Step(0.02);
        Assert.InRange(camera.Transform.Position.X - near.Offset.X, 0.01f, 4);
        for (int i = 0; i < 60; i++)
            GameLoop.Step(0.02);
        Assert.Equal(5, camera.Transform.Position.X - near.Offset.X, 0.01f);

        // Menus stop the game, but the blend to their camera continues.
        Time.Scale = 0;
        near.Priority = 0;
        far.Priority = 1;
        GameLoop.Step(0.1);
        GameLoop.Step(0.3);
        Assert.InRange(camera.Transform.Position.Y, near.Offset.Y + 1, 49);
        GameLoop.Step(1);
        Assert.Equal(new(0, 50, 0), camera.Transform.Position);
    }

    [Fact]
    public void Switching_to_a_distant_camera_is_immediate()
    {
        Virtual("Default", priority: 1);
        var stage = Virtual("Menu", priority: 0);
        stage.Transform.Position = new(0, 1, -600);
        GameLoop.Step(0.02);
        stage.Priority = 10;
        GameLoop.Step(0.02);
        Assert.Equal(new(0, 1, -600), camera.Transform.Position);
    }

    /// <summary>The first case is a high slope between the hero and the camera, the second one a low, steep rock.</summary>
    [Theory]
    [InlineData(24, 6, -9)]
    [InlineData(6, 1, -3)]
    public void Camera_sees_the_hero_over_a_slope_that_ends_next_to_him(float height, float skirt, float edge)
    {
        var hero = FollowHeroBehindSlope(height, skirt, edge);

        for (float share = 0; share <= 1; share += 0.02f)
        {
            var between = Vector3.Lerp(hero.Transform.Position + new Vector3(0, 1.5f, 0), camera.Transform.Position, share);
            Assert.True(between.Y > Terrain.HeightAt(between), $"The ground hides the hero at {share} of the distance to the camera.");
        }
        // The hero stays in the center of the screen.
        Assert.True(Vector3.Dot((hero.Transform.Position - camera.Transform.Position).Unit(), camera.Transform.Forward) > 0.999f);
    }

    [Fact]
    public void Camera_without_a_target_shows_its_own_view_even_if_the_last_one_was_raised_by_a_slope()
    {
        FollowHeroBehindSlope(height: 6, skirt: 1, edge: -3);
        var stage = Virtual("Stage", priority: 2).Transform;
        stage.SetPose(new(0, 1, -600), Rotations.FromEuler(5, 0, 0));
        GameLoop.Step(0.02);
        Assert.Equal((stage.Position, stage.Rotation), (camera.Transform.Position, camera.Transform.Rotation));
    }

    [Fact]
    public void Components_are_notified_when_the_camera_starts_or_stops_seeing_them()
    {
        var builder = new MeshBuilder();
        builder.Box(Vector3.Zero, Vector3.One);
        var thing = SceneObject.Create("Thing");
        thing.Transform.Position = new(0, 0, 10);
        thing.Add<MeshRenderer>().Mesh = builder.Build("Box");
        var watcher = thing.Add<Watcher>();
        GameLoop.Step(0.02);
        camera.Transform.EulerAngles = new(0, 180, 0);
        GameLoop.Step(0.02);
        GameLoop.Step(0.02);
        camera.Transform.EulerAngles = Vector3.Zero;
        GameLoop.Step(0.02);
        thing.Active = false;
        Assert.Equal(["seen", "gone", "seen", "gone"], watcher.Events);
    }

    private sealed class Watcher : Component
    {
        public readonly List<string> Events = [];

        protected override void BecameVisible() => Events.Add("seen");

        protected override void BecameInvisible() => Events.Add("gone");
    }

    private static SceneObject FollowHeroBehindSlope(float height, float skirt, float edge)
    {
        var land = SceneObject.Create("Land");
        land.Active = false;
        var terrain = land.Add<Terrain>();
        terrain.Size = new(60, 60);
        terrain.Hills = 0;
        terrain.Shelves = [new() { height = height, skirt = skirt, outline = [new(-30, edge - 12), new(30, edge - 12), new(30, edge), new(-30, edge)] }];
        land.Active = true;
        var hero = SceneObject.Create("Hero");
        var rig = Virtual("Default", priority: 1);
        rig.Follow = hero.Transform;
        rig.Offset = new(0, 15, -15);
        rig.Transform.EulerAngles = new(45, 0, 0);
        for (int i = 0; i < 60; i++)
            GameLoop.Step(0.02);
        return hero;
    }

    private static VirtualCamera Virtual(string name, int priority)
    {
        var created = SceneObject.Create(name).Add<VirtualCamera>();
        created.Priority = priority;
        return created;
    }
}
