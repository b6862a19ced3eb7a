using System.Numerics;

namespace Engine;

/// <summary>Shows rich text in the world, by default facing the camera. It consists of a small world canvas with a label.</summary>
public sealed class WorldLabel : Component
{
    private const float UnitsOfText = 100, MaxWidth = 12 * UnitsOfText;

    private static readonly List<WorldLabel> active = [];
    private Label? label;
    private SceneObject? canvasObject;
    [Authored] private string text = "";
    [Authored] private Color color = Color.White;
    [Authored] private float height = 0.4f;
    [Authored] private string style = "";

    /// <summary>The text, including its tags.</summary>
    [NotAuthored]
    public string Text
    {
        get => text;
        set
        {
            text = value;
            if (label.Alive())
                label.Text = value;
        }
    }

    [NotAuthored]
    public Color Color
    {
        get => color;
        set
        {
            color = value;
            if (label.Alive())
                label.Color = value.WithAlpha(value.A * opacityShare);
        }
    }

    [NotAuthored]
    public float Alpha
    {
        get => color.A;
        set => Color = color.WithAlpha(value);
    }

    /// <summary>Height of the letters in units.</summary>
    [NotAuthored]
    public float Height
    {
        get => height;
        set
        {
            height = value;
            if (label.Alive())
                label.FontSize = value * UnitsOfText;
        }
    }

    public bool FacesCamera { get; set; } = true;

    /// <summary>Whether the text moves inward at the sides of the screen, so that all of it can be read.</summary>
    public bool StaysInPicture { get; set; }

    /// <summary>Whether the text disappears near the upper edge of the screen, where it would overlap the user interface.</summary>
    public bool FadesAtTop { get; set; }

    /// <summary>Share (0 to 1) of the screen's height, from the top, in which <see cref="FadesAtTop"/> hides the text.</summary>
    public float TopMargin { get; set; } = 0.09f;

    /// <summary>Fraction (0 to 1) of the opacity that remains. Unlike <see cref="Alpha"/>, it doesn't interfere with animations of the color.</summary>
    [NotAuthored]
    public float Strength { get; set; } = 1;

    /// <summary>Fraction (0 to 1) of the opacity that remains near the upper edge and in the distance, including <see cref="Strength"/>.</summary>
    private float opacityShare = 1;

    /// <summary>The label component, for all other settings. Null until the object is first activated.</summary>
    public Label? Label => label;

    /// <summary>Half the width and height of the text in units, as seen by the camera.</summary>
    public Vector2 HalfSize => label.Alive() ? label.RoughSize * (canvasObject!.Transform.Scale.X / 2) : default;

    /// <summary>Whether other texts take precedence. The owner of this text then hides it while it overlaps one of them.</summary>
    public bool GivesWay { get; set; }

    /// <summary>Returns whether, as seen by the camera, the text overlaps another one that takes precedence.</summary>
    public bool LiesOnAnother(GameCamera camera)
    {
        var (middle, half) = InView(camera);
        for (int i = 0; i < active.Count; i++)
            if (active[i] is { GivesWay: false, text.Length: > 0, color.A: > 0.1f, opacityShare: > 0.1f } other
                && other.InView(camera) is var (there, otherHalf)
                && MathF.Abs(there.X - middle.X) < half.X + otherHalf.X && MathF.Abs(there.Y - middle.Y) < half.Y + otherHalf.Y)
                return true;
        return false;
    }

    /// <summary>Returns the center and half the size of the text as shares of the screen. If the text isn't in view, the center is far away.</summary>
    private (Vector2 Middle, Vector2 Half) InView(GameCamera camera)
    {
        var position = canvasObject.Alive() ? canvasObject.Transform.Position : Transform.Position;
        var middle = camera.ToViewport(position);
        if (middle.Z <= 0 || middle is not { X: > -0.5f and < 1.5f, Y: > -0.5f and < 1.5f })
            return (new(float.MaxValue), default);
        var (half, eye) = (HalfSize, camera.Transform);
        var corner = camera.ToViewport(position + eye.Right * half.X + eye.Up * half.Y);
        return (new(middle.X, middle.Y), new(corner.X - middle.X, corner.Y - middle.Y));
    }

    protected override void Created()
    {
        // A copy of an existing label already has its canvas.
        canvasObject = Object.Find("Text") ?? SceneObject.Create("Text", Transform, typeof(RectTransform));
        canvasObject.GetOrAdd<Canvas>().Kind = CanvasKind.World;
        // Set the size after the kind of the canvas. Until then, the canvas adapts to the screen.
        var rect = (RectTransform)canvasObject.Transform;
        rect.LocalPosition = Vector3.Zero;
        rect.LocalScale = new(1 / UnitsOfText);
        rect.Size = new(MaxWidth, 2 * UnitsOfText);
        label = canvasObject.GetOrAdd<Label>();
        if (style.Length > 0)
            label.Style = style;
        label.Text = text;
        label.Color = color;
        label.FontSize = height * UnitsOfText;
    }

    protected internal override List<WorldLabel> ActiveList => active;

    /// <summary>Turns all labels to the camera, and updates their size, position and opacity.</summary>
    internal static void FaceAll()
    {
        if (GameCamera.World.OrNull() is not { } camera)
            return;
        var rotation = camera.Transform.Rotation;
        for (int i = 0; i < active.Count; i++)
        {
            var label = active[i];
            if (!label.canvasObject.Alive())
                continue;
            if (label.FacesCamera && label.canvasObject.Transform.Rotation != rotation)
                label.canvasObject.Transform.Rotation = rotation;
            if (label.FacesCamera)
                label.UpdateScale(camera);
            if (label.StaysInPicture)
                label.KeepOnScreen(camera);
            label.Fade(camera);
        }
    }

    private void UpdateScale(GameCamera camera)
    {
        const float tolerance = 0.01f;
        float scale = GrowthToRead(camera, Transform.Position, height * Transform.Scale.Y) / UnitsOfText;
        if (MathF.Abs(canvasObject!.Transform.LocalScale.X - scale) > tolerance / UnitsOfText)
            canvasObject.Transform.LocalScale = new(scale);
    }

    /// <summary>Returns the factor (1 to 1.6) for enlarging text so that it is readable in the distance or in a small window.</summary>
    /// <param name="height">Height of the letters in units.</param>
    public static float GrowthToRead(GameCamera camera, Vector3 position, float height)
    {
        const float minPixels = 16, maxFactor = 1.6f;
        float pixels = height * camera.PixelsOfUnit(position) / Screen.Scale;
        return pixels > 0 ? Math.Clamp(minPixels / pixels, 1, maxFactor) : 1;
    }

    /// <summary>
    /// Fades out distant text, which would otherwise remain visible after its owner has disappeared in the haze. Also applies <see cref="Strength"/> and
    /// <see cref="FadesAtTop"/>.
    /// </summary>
    private void Fade(GameCamera camera)
    {
        const float fadeHeight = 0.025f, opaqueDistance = 75, hiddenDistance = 95;
        float share = Strength
            * Maths.Clamp01((hiddenDistance - Vector3.Distance(Transform.Position, camera.Transform.Position)) / (hiddenDistance - opaqueDistance));
        if (FadesAtTop && share > 0)
            share *= Maths.Clamp01((1 - TopMargin - camera.ToViewport(Transform.Position).Y) / fadeHeight);
        if (share == opacityShare)
            return;
        opacityShare = share;
        Color = color;
    }

    private void KeepOnScreen(GameCamera camera)
    {
        const float screenShare = 0.94f, widthStep = 50, minWidth = 8 * widthStep;
        var rect = (RectTransform)canvasObject!.Transform;
        // In a narrow window, wrap long sentences.
        float space = screenShare * Screen.Width / MathF.Max(camera.PixelsOfUnit(Transform.Position) * rect.Scale.X, 0.001f);
        float width = label!.PreferredWidth > space ? Math.Clamp(MathF.Floor(space / widthStep) * widthStep, minWidth, MaxWidth) : MaxWidth;
        if (rect.Width != width)
            rect.Size = rect.Size with { X = width };
        rect.Position = InPicture(camera, AboveButtons(camera, Transform.Position), label.RoughSize.X * rect.Scale.X);
    }

    /// <summary>Returns the position moved up from the lower edge of the screen, where buttons would cover the text.</summary>
    private static Vector3 AboveButtons(GameCamera camera, Vector3 position)
    {
        const float buttonsTop = 0.16f, maxSteps = 3;
        float height = camera.ToViewport(position).Y, unit = camera.ToViewport(position + camera.Transform.Up).Y - height;
        return unit > 0 && height < buttonsTop && (buttonsTop - height) / unit is < maxSteps and var steps ? position + camera.Transform.Up * steps : position;
    }

    /// <summary>
    /// Returns the position moved sideways, so that the whole text is on the screen. If the text is far outside or too wide, returns the position unchanged.
    /// </summary>
    public static Vector3 InPicture(GameCamera camera, Vector3 position, float width)
    {
        const float margin = 0.02f, maxSteps = 4;
        var halfWidth = camera.Transform.Right * (width / 2);
        float middle = camera.ToViewport(position).X, half = camera.ToViewport(position + halfWidth).X - middle, space = half + margin;
        if (half <= 0 || space >= 0.5f)
            return position;
        float steps = (Math.Clamp(middle, space, 1 - space) - middle) / half;
        return MathF.Abs(steps) < maxSteps ? position + halfWidth * steps : position;
    }
}
