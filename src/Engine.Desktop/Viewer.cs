using System.Numerics;

namespace Engine.Desktop;

/// <summary>Shows one thing alone: a template, a page of the interface, a model with its clips, or a scene.</summary>
public static class Viewer
{
    private const string Stage = "Stage", PageStage = "InterfaceStage";

    /// <summary>False with a log line when nothing has the key.</summary>
    /// <param name="clip">The state that a model or creature plays; for a page an operation that it runs once it stands.</param>
    /// <param name="turn">How far it is turned, in degrees; 0 faces the viewer.</param>
    public static bool Show(string key, string? clip = null, float turn = 25)
    {
        if (!Templates.Exists(key) && Scene.Keys.Contains(key))
            return Scene.AddNow(key);
        bool isPage = Templates.Exists(key) && Templates.Get(key) is { Transform: RectTransform };
        Scene.AddNow(isPage ? PageStage : Stage);
        if (Templates.Exists(key))
            return Templates.Get(key) is { } template && Place(template, clip, turn);
        if (!Models.Keys.Contains(key))
        {
            Log.Error($"There is no template, model or scene \"{key}\".{Nearest.Hint(key, [.. Templates.Keys, .. Models.Keys, .. Scene.Keys])}");
            return false;
        }
        var figure = SceneObject.Create(key);
        var skeleton = figure.Add<Skeleton>();
        skeleton.ModelKey = key;
        figure.Add<SkinnedRenderer>();
        if (skeleton.Model is { Plan.Length: > 0 } model)
            figure.Add<Animator>().Plan = model.Plan;
        Pose(figure, clip, turn);
        return true;
    }

    private static bool Place(SceneObject template, string? clip, float turn)
    {
        if (template.Transform is not RectTransform)
        {
            Pose(template.Instantiate(), clip, turn);
            return true;
        }
        var page = template.Instantiate(template.Get<Canvas>() is null ? Sheet() : null);
        if (clip is not null)
            Calls.After(page, 0.1, () =>
            {
                if (!Operations.Call(page, clip))
                    Log.Error($"{page.Name} has no operation `{clip}`.");
            });
        return true;
    }

    private static Transform Sheet()
    {
        var sheet = SceneObject.Create("Canvas", null, typeof(RectTransform));
        sheet.Add<Canvas>();
        return sheet.Transform;
    }

    private static void Pose(SceneObject shown, string? clip, float turn)
    {
        shown.Transform.EulerAngles = new(0, 180 - turn, 0);
        if (shown.GetInChildren<Animator>() is { } animator)
            animator.Play(clip ?? (animator.HasState("Idle") ? "Idle" : animator.StartState));
        if (shown.GetInChildren<ParticleSystem>() is not null)
            shown.Add<Replay>();
        Frame(shown);
    }

    /// <summary>Short effects begin again, or there would be nothing left to look at.</summary>
    private sealed class Replay : Component
    {
        private const float Pause = 0.3f;
        private readonly List<ParticleSystem> systems = [];
        private float quiet;

        protected override void Started() => Object.GetAllInChildren(systems);

        protected override void Frame()
        {
            quiet = systems.Exists(static s => s.IsPlaying) ? 0 : quiet + Time.RealStep;
            if (quiet < Pause)
                return;
            quiet = 0;
            foreach (var system in systems)
                system.Play(withChildren: false);
        }
    }

    /// <summary>Moves the camera so far back that the whole thing is seen.</summary>
    private static void Frame(SceneObject shown)
    {
        if (GameCamera.World is not { } camera)
            return;
        Bounds? all = null;
        foreach (var renderer in shown.GetAllInChildren<Renderer>())
            if (renderer.Bounds is { Size.Y: > 0 } bounds)
                all = all?.Including(bounds) ?? bounds;
        var (center, size) = all is { } box ? (box.Center, MathF.Max(box.Size.Y, MathF.Max(box.Size.X, box.Size.Z) * 0.8f)) : (Vector3.UnitY, 2);
        float distance = MathF.Max(2, size * 1.5f) / MathF.Tan(camera.FieldOfView * MathF.PI / 360) / 2 + size / 2;
        camera.Focus = distance;
        camera.Transform.Position = center - Vector3.Transform(Vector3.UnitZ * distance, Rotations.FromEuler(14, 0, 0));
        camera.Transform.LookAt(center);
    }
}
