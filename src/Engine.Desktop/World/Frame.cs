using System.Numerics;

namespace Engine.Desktop;

/// <summary>
/// The values of a frame that don't change while it is drawn. The world, the layer in front of it, and the models in the interface are
/// separate frames, each with its own camera.
/// </summary>
internal readonly struct Frame
{
    /// <summary>Height of the window in pixels for which the widths of outlines are specified.</summary>
    private const float OutlineHeight = 960;

    public readonly GameCamera Camera;
    public readonly CameraRole Role;

    /// <summary>Size of the render target in pixels.</summary>
    public readonly Vector2 Size;

    /// <summary>Seconds of real time since the last frame of the world. They can include several frames of game logic.</summary>
    public readonly float Seconds;

    /// <summary>Position and directions of the camera.</summary>
    public readonly Vector3 Eye, Right, Up;

    /// <summary>Matrices that convert positions in the world to positions on the screen and in the shadow map.</summary>
    public readonly Matrix4x4 View, SunView;

    /// <summary>The visible part of the world.</summary>
    public readonly Frustum Frustum;

    /// <summary>The part of the world that can cast shadows, or null if the frame has none.</summary>
    public readonly Frustum? SunFrustum;

    /// <summary>What surrounds the hero. Also set for models in the interface, which have their own light.</summary>
    public readonly Surroundings Surroundings;

    /// <summary>The look of the scene. Models in the interface always have the default look, so they don't depend on the time of day.</summary>
    public readonly SceneLook Look;

    public readonly Atmosphere Air;
    public readonly Vector3 ToSun;

    /// <summary>
    /// Distances at which the haze starts and at which it hides everything, and its density. If the density isn't 0, it replaces the
    /// distances.
    /// </summary>
    public readonly Vector3 HazeReach;

    public Frame(GameCamera camera, CameraRole role, Vector2 size, float seconds, in Surroundings surroundings)
    {
        Camera = camera;
        Role = role;
        Size = size;
        Seconds = seconds;
        Surroundings = surroundings;
        Eye = camera.Transform.Position;
        Right = camera.Transform.Right;
        Up = camera.Transform.Up;
        View = camera.View * camera.Projection;
        Frustum = new(View);
        SunView = ShadowMap.ViewOf(camera, surroundings.ToSun);
        if (IsWorld && ShadowMap.IsSupported && Quality.Shadows && (Sun.Current?.Shadows ?? true))
            SunFrustum = new(SunView);
        if (role == CameraRole.Interface)
        {
            Look = Surroundings.DefaultLook;
            Air = Surroundings.LightOf(Look, null);
            ToSun = (Up * 0.9f - camera.Transform.Forward * 0.75f - Right * 0.5f).Unit();
        }
        else
        {
            Look = SceneLook.Current ?? Surroundings.DefaultLook;
            Air = surroundings.Air;
            ToSun = surroundings.ToSun;
        }
        HazeReach = Look switch
        {
            _ when role == CameraRole.Interface => new(1e6f, 2e6f, 0),
            { Fog: false } => new(1e6f, 2e6f, 0),
            _ when surroundings.HasOwnAir => new(Air.HazeReach, 0),
            { FogMode: FogMode.Density } look => new(0, 1, look.FogDensity),
            var look => new(look.FogStart, MathF.Max(look.FogEnd, look.FogStart + 0.01f), 0),
        };
    }

    public bool IsWorld => Role == CameraRole.World;

    public bool HasShadows => SunFrustum is not null;

    public Terrain? Terrain => Surroundings.Terrain;

    /// <summary>Factor for the widths of outlines.</summary>
    public float OutlineScale => Size.Y / OutlineHeight;

    public bool Shows(Layer layer) => GameCamera.RoleFor(layer) == Role;

    /// <summary>
    /// Factor for the width of the hole through which the hero is seen. It is wider in boss fights, so that danger zones around him can be
    /// seen, too.
    /// </summary>
    public static float HoleWidth => CameraRig.Hero.Alive() ? 1.9f : 1;

    /// <summary>Returns whether something in a box may be between the camera and the hero.</summary>
    /// <param name="margin">Maximum distance of the box from the line between them.</param>
    public bool MayHideHero(in Bounds bounds, float margin = 1.7f)
    {
        if (Surroundings.Hero is not { } feet)
            return false;
        Vector3 half = bounds.Extents + new Vector3(margin * HoleWidth), from = Eye - bounds.Center, line = feet - Eye;
        // Find the part of the line that is inside the enlarged box.
        float enter = 0, leave = 1;
        for (int axis = 0; axis < 3; axis++)
        {
            float step = MathF.Abs(line[axis]) < 1e-5f ? 1e-5f : line[axis], a = (-half[axis] - from[axis]) / step, b = (half[axis] - from[axis]) / step;
            enter = MathF.Max(enter, MathF.Min(a, b));
            leave = MathF.Min(leave, MathF.Max(a, b));
        }
        return enter < leave;
    }
}
