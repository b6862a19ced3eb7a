using System.Numerics;

namespace Engine;

public enum CameraRole : byte
{
    /// <summary>Draws the world.</summary>
    World,

    /// <summary>Draws 3D models inside the user interface.</summary>
    Interface,

    /// <summary>Draws objects in front of everything else.</summary>
    Overlay,
}

/// <summary>A camera in the scene. If several have the same role, the one that was activated last is used.</summary>
public sealed class GameCamera : Component, IWorldView
{
    private static readonly GameCamera?[] current = new GameCamera?[3];

    public static GameCamera? World => current[(int)CameraRole.World];

    public static GameCamera? Interface => current[(int)CameraRole.Interface];

    public CameraRole Role { get; set; }

    /// <summary>Vertical field of view in degrees.</summary>
    public float FieldOfView { get; set; } = 44;

    public bool IsOrthographic { get; set; }

    /// <summary>Half the visible height in units, if orthographic.</summary>
    public float OrthographicSize { get; set; } = 5;

    public float Near { get; set; } = 0.15f;

    public float Far { get; set; } = 400;

    /// <summary>
    /// Returns the role of the camera that draws a layer. 3D models in the user interface and objects in front of everything else have separate cameras.
    /// </summary>
    internal static CameraRole RoleFor(Layer layer) => layer switch
    {
        Layer.UI => CameraRole.Interface,
        Layer.RenderFront0 => CameraRole.Overlay,
        _ => CameraRole.World,
    };

    public float Aspect => Screen.Width / Screen.Height;

    /// <summary>Distance to the subject of the view. Shadows are sharpest there.</summary>
    public float Focus { get; set; } = 18;

    /// <summary>Transforms world space to view space.</summary>
    public Matrix4x4 View => CameraMatrices.Look(Transform.Position, Transform.Right, Transform.Up, Transform.Forward);

    /// <summary>Transforms view space to clip space.</summary>
    public Matrix4x4 Projection => IsOrthographic
        ? CameraMatrices.Orthographic(OrthographicSize * Aspect, OrthographicSize, Near, Far)
        : CameraMatrices.Perspective(FieldOfView, Aspect, Near, Far);

    /// <summary>Converts a world position to pixels from the bottom left corner. z is the distance in front of the camera, or negative behind it.</summary>
    public Vector3 ToScreen(Vector3 world)
    {
        var view = ToViewport(world);
        return new(view.X * Screen.Width, view.Y * Screen.Height, view.Z);
    }

    /// <summary>
    /// Converts a world position to a position in the view, from 0 at the bottom left to 1 at the top right. z is the distance in front of the camera, or
    /// negative behind it.
    /// </summary>
    public Vector3 ToViewport(Vector3 world)
    {
        var eye = Vector3.Transform(world, View);
        var clip = Vector4.Transform(eye, Projection);
        float w = MathF.Abs(clip.W) < 1e-6f ? 1e-6f : clip.W;
        return new(clip.X / w / 2 + 0.5f, clip.Y / w / 2 + 0.5f, -eye.Z);
    }

    /// <summary>Returns the height in pixels at which an object one unit high appears at a position, or 0 behind the camera.</summary>
    public float PixelsOfUnit(Vector3 position)
    {
        float half = IsOrthographic
            ? OrthographicSize
            : Vector3.Dot(position - Transform.Position, Transform.Forward) * MathF.Tan(FieldOfView * MathF.PI / 360);
        return half > 0 ? Screen.Height / 2 / half : 0;
    }

    public (Vector3 Origin, Vector3 Direction) RayAt(Vector2 screenPoint)
    {
        float x = screenPoint.X / Screen.Width * 2 - 1, y = screenPoint.Y / Screen.Height * 2 - 1;
        if (IsOrthographic)
            return (Transform.Position + Transform.Right * (x * OrthographicSize * Aspect) + Transform.Up * (y * OrthographicSize), Transform.Forward);
        float half = MathF.Tan(FieldOfView * MathF.PI / 360);
        return (Transform.Position, Vector3.Normalize(Transform.Forward + Transform.Right * (x * half * Aspect) + Transform.Up * (y * half)));
    }

    /// <summary>Returns whether any part of a box is in view.</summary>
    public bool CanSee(Bounds bounds) => new Frustum(View * Projection).Touches(bounds);

    protected override void Activated()
    {
        current[(int)Role] = this;
        if (Role == CameraRole.World)
            Canvas.WorldView = this;
    }

    protected override void Deactivated()
    {
        if (!ReferenceEquals(current[(int)Role], this))
            return;
        current[(int)Role] = null;
        if (ReferenceEquals(Canvas.WorldView, this))
            Canvas.WorldView = null;
    }

    internal static void Reset() => Array.Clear(current);
}
