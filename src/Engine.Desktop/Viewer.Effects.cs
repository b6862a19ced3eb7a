using System.Globalization;
using System.Numerics;

namespace Engine.Desktop;

// Plays effects in a loop, side by side, as the game's camera sees them. Example: "GroundSlam, Blizzard*4, Whirlwind+1.5". The number after
// * is a scale, and the number after + is a height above the ground.
public static partial class Viewer
{
    /// <summary>Space for each effect, in units.</summary>
    private const float Cell = 13;

    /// <summary>Rotation and field of view of the game's camera, in degrees.</summary>
    private const float GameYaw = -45, GameFieldOfView = 46;

    private static (string Key, float Scale, float Height) Read(string name)
    {
        var parts = name.Split('+');
        float height = parts.Length > 1 ? Number(parts[1]) : 0;
        parts = parts[0].Split('*');
        return (parts[0], parts.Length > 1 ? Number(parts[1]) : 1, height);

        static float Number(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out float value) ? value : 1;
    }

    /// <summary>
    /// Returns whether a name belongs to an effect: a template without a skeleton, but with components other than renderers and colliders.
    /// </summary>
    private static bool IsEffect(string name) =>
        Read(name).Key is var key && Templates.Exists(key) && Templates.Get(key) is { Transform: not RectTransform } template
        && template.GetInChildren<Skeleton>() is null
        && template.GetAllInChildren<Component>().Exists(static part => part is not (Transform or Renderer or Collider));

    private static bool ShowEffects(string[] names, string? figure)
    {
        Scene.AddNow(Stage);
        int columns = (int)MathF.Ceiling(MathF.Sqrt(names.Length)), rows = (names.Length + columns - 1) / columns;
        var rotation = Rotations.FromEuler(0, GameYaw, 0);
        for (int i = 0; i < names.Length; i++)
        {
            var position = new Vector3((i % columns - (columns - 1) / 2f) * Cell, 0, ((rows - 1) / 2f - i / columns) * Cell);
            var spot = SceneObject.Create(names[i]);
            spot.Transform.SetPose(Vector3.Transform(position, rotation), rotation);
            spot.Add<Repeat>();
            if (figure is null)
                continue;
            var body = Figure(figure);
            body.Transform.SetPose(spot.Transform.Position, rotation);
            Pose(body, clip: null, 180 - GameYaw);
        }
        if (GameCamera.World is { } camera)
            Calls.After(camera, 0, () =>
            {
                camera.FieldOfView = GameFieldOfView;
                float width = columns * Cell, distance = MathF.Max(width / camera.Aspect, rows * Cell * 0.8f) / MathF.Tan(GameFieldOfView * MathF.PI / 360) / 2;
                camera.Transform.SetPose(
                    new Vector3(0, 1, 0) - Vector3.Transform(Vector3.UnitZ, Rotations.FromEuler(GamePitch, GameYaw, 0)) * distance,
                    Rotations.FromEuler(GamePitch, GameYaw, 0));
                camera.Focus = distance;
            });
        return true;
    }

    /// <summary>Repeats an effect, because most are too short to examine.</summary>
    private sealed class Repeat : Component
    {
        private const float Interval = 3.5f;
        private SceneObject? effect;
        private float remaining;

        protected override void Frame()
        {
            remaining -= Time.Step;
            if (remaining > 0)
                return;
            remaining = Interval;
            effect?.Destroy();
            var (key, scale, height) = Read(Name);
            effect = Templates.Get(key)!.Instantiate(Transform.Position + new Vector3(0, 0.03f + height, 0), Transform.Rotation);
            effect.Transform.LocalScale *= scale;
            effect.Active = true;
        }
    }
}
