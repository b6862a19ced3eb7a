using System.Numerics;

namespace Engine.Desktop;

/// <summary>Shows a single part of the game: a template, a window, a model with its animations, or a scene.</summary>
public static partial class Viewer
{
    /// <summary>Space between models in a row.</summary>
    private const float Gap = 0.4f;

    /// <summary>Angle at which the game's camera looks down, in degrees.</summary>
    private const float GamePitch = 34;

    private const string Stage = "Stage", PageStage = "InterfaceStage", LandStage = "LandStage";

    /// <summary>Returns whether the test scene for windows can answer their requests. Windows are shown only then.</summary>
    public static Func<bool> IsStageReady { get; set; } = static () => true;

    /// <summary>Shows the object with a key. Logs an error and returns false if there is none.</summary>
    /// <param name="clip">For models and actors, the animation state to play. For windows, an operation to call after they have appeared.
    /// For effects, a model to place in them.</param>
    /// <param name="angle">Rotation of the model in degrees. 0 faces the camera.</param>
    public static bool Show(string key, string? clip = null, float angle = 25)
    {
        if (key.StartsWith(ModelPictures.Prefix, StringComparison.Ordinal))
            return ShowPictures(key[ModelPictures.Prefix.Length..].Split(',', StringSplitOptions.TrimEntries));
        if (Templates.Exists(key) && Templates.Get(key) is { } land && land.GetInChildren<Terrain>(includeInactive: true) is not null)
        {
            Scene.AddNow(LandStage);
            land.Instantiate();
            return true;
        }
        string[] parts = key.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        if (parts.All(IsEffect))
            return ShowEffects(parts, clip);
        if (key.Contains(','))
            return ShowRows(parts, clip, angle);
        if (!Templates.Exists(key) && Scene.Keys.Contains(key))
            return ShowScene(key);
        bool isPage = Templates.Exists(key) && Templates.Get(key) is { Transform: RectTransform };
        Scene.AddNow(isPage ? PageStage : Stage);
        if (Templates.Exists(key))
            return Templates.Get(key) is { } template && Place(template, clip, angle);
        if (!Models.Keys.Contains(key))
        {
            Log.Error($"There is no template, model or scene \"{key}\".{Nearest.Hint(key, [.. Templates.Keys, .. Models.Keys, .. Scene.Keys])}");
            return false;
        }
        var figure = Figure(key);
        Pose(figure, clip, angle);
        Frame(figure);
        return true;
    }

    /// <summary>Shows a scene. If it has no camera, adds one that looks at its center, from farther away than in the game.</summary>
    private static bool ShowScene(string key)
    {
        if (!Scene.AddNow(key))
            return false;
        if (GameCamera.World is null)
        {
            SceneObject.Create("Camera").Add<GameCamera>();
            LookAt(Vector3.Zero, 45, 0, GamePitch);
        }
        return true;
    }

    /// <summary>Shows pictures of models as the interface uses them, by model key or folder.</summary>
    private static bool ShowPictures(string[] names)
    {
        Scene.AddNow(Stage);
        List<string> keys = [];
        foreach (string name in names)
        {
            var files = ContentFiles.List("models/" + name, ".xml");
            keys.AddRange(files.Any() ? files.Select(static file => Path.GetFileNameWithoutExtension(file)) : [name]);
        }
        string[] slots = ["SlotGrey", "SlotGreen", "SlotBlue", "SlotPurple", "SlotOrange", "SlotRed", "SlotTeal", "SlotGold"];
        var sheet = (RectTransform)Sheet();
        int columns = (int)MathF.Ceiling(MathF.Sqrt(keys.Count * 9 / 16f));
        float side = 1080f / columns;
        for (int i = 0; i < keys.Count; i++)
        {
            var at = new Vector2((i % columns + 0.5f) * side - 540, 960 - (i / columns + 0.5f) * side);
            Show(Sprite.Panel(slots[(i + i / columns) % slots.Length]), at, side * 0.98f);
            Show(Sprite.OfModel(keys[i]), at, side * 0.84f);
        }
        return true;

        void Show(Sprite sprite, Vector2 at, float size)
        {
            var picture = SceneObject.Create(sprite.Name, sheet, typeof(RectTransform)).Add<Image>();
            picture.Sprite = sprite;
            picture.Rect.Size = new(size);
            picture.Rect.AnchoredPosition = at;
        }
    }

    private static SceneObject Figure(string key)
    {
        var figure = SceneObject.Create(key);
        if (Models.Get(key) is { Plan.Length: 0 } still && still.Surfaces.Any(surface => surface.Mesh.Paints is not null))
        {
            // Only MeshRenderer draws the brushstrokes and foliage of scenery.
            figure.Add<MeshRenderer>().Model = key;
            return figure;
        }
        var skeleton = figure.Add<Skeleton>();
        skeleton.ModelKey = key;
        figure.Add<SkinnedRenderer>();
        if (skeleton.Model is { Plan.Length: > 0 } model)
            figure.Add<Animator>().Plan = model.Plan;
        return figure;
    }

    /// <summary>Shows several models side by side as the game's camera sees them, and a second row from behind.</summary>
    private static bool ShowRows(string[] keys, string? clip, float angle)
    {
        if (keys.FirstOrDefault(key => !Models.Exists(key)) is { } missing)
        {
            Log.Error($"There is no model \"{missing}\".{Nearest.Hint(missing, [.. Models.Keys])}");
            return false;
        }
        foreach (string key in keys)
            Log.Info($"{key}: {Models.Get(key)!.Surfaces.Sum(surface => surface.Mesh.Count) / 3} triangles");
        Scene.AddNow(Stage);
        var sizes = keys.Select(key => Models.Get(key)!.Bounds.Size).ToList();
        float width = sizes.Sum(s => s.X + Gap), rowDistance = sizes.Max(s => s.Y) * 1.3f + Gap;
        foreach (bool isBack in (ReadOnlySpan<bool>)[false, true])
        {
            float x = -width / 2;
            for (int i = 0; i < keys.Length; i++)
            {
                var figure = Figure(keys[i]);
                figure.Transform.Position = new(x + (sizes[i].X + Gap) / 2, 0, isBack ? -rowDistance / 2 : rowDistance / 2);
                x += sizes[i].X + Gap;
                Pose(figure, clip, isBack ? angle + 180 : angle);
            }
        }
        // Wait a frame, because the size of the window isn't known yet.
        if (GameCamera.World is { } camera)
            Calls.After(camera, 0, () => LookAt(
                new(0, rowDistance * 0.25f, 0), MathF.Max(rowDistance * 1.35f, width * 1.02f / camera.Aspect), rowDistance / 4, GamePitch));
        return true;
    }

    private static bool Place(SceneObject template, string? clip, float angle)
    {
        if (template.Transform is not RectTransform)
        {
            // Actors that can walk need a running game. Show only their body.
            if (template.Get<PathAgent>() is not null && template.GetInChildren<Skeleton>() is { } body)
                template = body.Object;
            var instance = template.Instantiate();
            Pose(instance, clip, angle);
            Frame(instance);
            return true;
        }
        SceneObject.Create("Waiting").Add<WaitingPage>().Show = () => PlacePage(template, clip);
        return true;
    }

    private static void PlacePage(SceneObject template, string? clip)
    {
        var page = template.Instantiate(template.Get<Canvas>() is null ? Sheet() : null);
        if (clip is not null)
            Calls.After(page, 0.1, () =>
            {
                if (!Operations.Call(page, clip))
                    Log.Error($"--clip: No component of {page.Name} has a public method `{clip}` with at most one parameter.");
            });
    }

    private sealed class WaitingPage : Component
    {
        public Action Show = null!;

        protected override void Frame()
        {
            if (!IsStageReady())
                return;
            Show();
            Object.Destroy();
        }
    }

    private static Transform Sheet()
    {
        var sheet = SceneObject.Create("Canvas", null, typeof(RectTransform));
        sheet.Add<Canvas>();
        return sheet.Transform;
    }

    private static void Pose(SceneObject instance, string? clip, float angle)
    {
        instance.Transform.EulerAngles = new(0, 180 - angle, 0);
        if (instance.GetInChildren<Animator>() is not { } animator)
            return;
        animator.IgnoresEvents = true;
        animator.Play(clip ?? (animator.HasState("Idle") ? "Idle" : animator.StartState));
    }

    /// <summary>Moves the camera back until the whole object is visible.</summary>
    private static void Frame(SceneObject instance)
    {
        Bounds? all = null;
        foreach (var renderer in instance.GetAllInChildren<Renderer>())
            if (renderer.Bounds is { Size.Y: > 0 } bounds)
                all = all?.Including(bounds) ?? bounds;
        var (center, size) = all is { } box ? (box.Center, MathF.Max(box.Size.Y, MathF.Max(box.Size.X, box.Size.Z) * 0.8f)) : (Vector3.UnitY, 2);
        LookAt(center, MathF.Max(2, size * 1.5f), size / 2, 14);
    }

    /// <param name="height">Visible height at the object, from the lower to the upper edge of the window.</param>
    /// <param name="extraDistance">How far the object extends toward the camera.</param>
    /// <param name="pitch">Angle at which the camera looks down, in degrees.</param>
    private static void LookAt(Vector3 center, float height, float extraDistance, float pitch)
    {
        if (GameCamera.World is not { } camera)
            return;
        float distance = height / MathF.Tan(camera.FieldOfView * MathF.PI / 360) / 2 + extraDistance;
        camera.Focus = distance;
        camera.Transform.Position = center - Vector3.Transform(Vector3.UnitZ * distance, Rotations.FromEuler(pitch, 0, 0));
        camera.Transform.LookAt(center);
    }
}
