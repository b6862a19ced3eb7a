using System.Numerics;
using Engine.Desktop;

namespace Desktop.Tests;

/// <summary>Unlike the pictures in <see cref="PictureTests"/>, these tests don't need a display.</summary>
public class FadingTests
{
    /// <summary>The camera looks at the hero from the south, 12 units above him.</summary>
    [Theory]
    [InlineData("house in front of the hero", -6, 6, Layer.Default, true)]
    [InlineData("house behind the hero", 8, 6, Layer.Default, false)]
    [InlineData("crate in front of the hero", -6, 1, Layer.Default, false)]
    [InlineData("giant in front of the hero", -6, 6, Layer.Enemy, false)]
    public void Only_buildings_in_front_of_hero_fade(string thing, float z, float size, Layer layer, bool fades)
    {
        GameLoop.Reset();
        CameraRig.Hero = SceneObject.Create("Hero").Transform;
        var camera = SceneObject.Create("Camera").Add<GameCamera>();
        camera.Transform.SetPose(new(0, 12, -16), Rotations.FromEuler(37, 0, 0));
        var box = new MeshBuilder();
        box.Box(Vector3.Zero, new(size));
        var building = SceneObject.Create(thing);
        building.Layer = layer;
        building.Transform.Position = new(0, size / 2, z);
        building.Add<MeshRenderer>().Mesh = box.Build(thing);

        var fading = new FadingObjects(new StaticScenery());
        for (int i = 0; i < 10; i++)
        {
            GameLoop.Step(0.1);
            fading.Update(new Frame(camera, CameraRole.World, new(960, 600), 0.1f, Surroundings.Find(camera, default, 0.1f)));
        }

        Assert.Equal(fades ? FadingObjects.FadedOpacity : 1, fading.Of(building.Get<MeshRenderer>()!)?.Opacity ?? 1);
        CameraRig.Hero = null;
    }
}
