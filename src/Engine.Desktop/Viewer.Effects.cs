using System.Globalization;
using System.Numerics;

namespace Engine.Desktop;

/// <summary>
/// Effects are shown as the game's camera sees them, again and again, several side by side: "GroundSlam,
/// Blizzard*4, Whirlwind+1.5": scaled, or so high above the ground.
/// </summary>
public static partial class Viewer
{
    /// <summary>Units for each effect.</summary>
    private const float Room = 13;

    /// <summary>How the game looks at the land.</summary>
    private const float GameTurn = -45, GameFieldOfView = 46;

    private static (string Key, float Scale, float Height) Read(string name)
    {
        var parts = name.Split('+');
        float height = parts.Length > 1 ? Number(parts[1]) : 0;
        parts = parts[0].Split('*');
        return (parts[0], parts.Length > 1 ? Number(parts[1]) : 1, height);

        static float Number(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out float value) ? value : 1;
    }

    /// <summary>Something without a body, but with more to it than a thing at rest.</summary>
    private static bool IsEffect(string name) =>
        Read(name).Key is var key && Templates.Exists(key) && Templates.Get(key) is { Transform: not RectTransform } template
        && template.GetInChildren<Skeleton>() is null
        && template.GetAllInChildren<Component>().Exists(static part => part is not (Transform or Renderer or Collider));

    private static bool ShowEffects(string[] names, string? figure)
    {
        Scene.AddNow(Stage);
        int across = (int)MathF.Ceiling(MathF.Sqrt(names.Length)), rows = (names.Length + across - 1) / across;
        var turn = Rotations.FromEuler(0, GameTurn, 0);
        for (int i = 0; i < names.Length; i++)
        {
            var place = new Vector3((i % across - (across - 1) / 2f) * Room, 0, ((rows - 1) / 2f - i / across) * Room);
            var spot = SceneObject.Create(names[i]);
            spot.Transform.SetPose(Vector3.Transform(place, turn), turn);
            spot.Add<Repeat>();
            if (figure is null)
                continue;
            var body = Figure(figure);
            body.Transform.SetPose(spot.Transform.Position, turn);
            Pose(body, null, 180 - GameTurn);
        }
        if (GameCamera.World is { } camera)
            Calls.After(camera, 0, () =>
            {
                camera.FieldOfView = GameFieldOfView;
                float width = across * Room, distance = MathF.Max(width / camera.Aspect, rows * Room * 0.8f) / MathF.Tan(GameFieldOfView * MathF.PI / 360) / 2;
                camera.Transform.SetPose(
                    new Vector3(0, 1, 0) - Vector3.Transform(Vector3.UnitZ, Rotations.FromEuler(GameView, GameTurn, 0)) * distance,
                    Rotations.FromEuler(GameView, GameTurn, 0));
                camera.Focus = distance;
            });
        return true;
    }

    /// <summary>Short effects begin again, or there would be nothing left to look at.</summary>
    private sealed class Repeat : Component
    {
        private const float Round = 3.5f;
        private SceneObject? shown;
        private float left;

        protected override void Frame()
        {
            left -= Time.Step;
            if (left > 0)
                return;
            left = Round;
            shown?.Destroy();
            var (key, scale, height) = Read(Name);
            shown = Templates.Get(key)!.Instantiate(Transform.Position + new Vector3(0, 0.03f + height, 0), Transform.Rotation);
            shown.Transform.LocalScale *= scale;
            shown.Active = true;
        }
    }
}
