using System.Numerics;

namespace Engine;

/// <summary>Rich text in the world, turned to the camera unless told otherwise. It is a small world canvas with a label.</summary>
public sealed class WorldLabel : Component
{
    private const float UnitsOfText = 100, Widest = 12 * UnitsOfText;

    private static readonly List<WorldLabel> active = [];
    private Label? label;
    private SceneObject? sheet;
    [Authored] private string text = "";
    [Authored] private Color color = Color.White;
    [Authored] private float height = 0.4f;
    [Authored] private string style = "";

    /// <summary>As it was set, with its tags.</summary>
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
                label.Color = value.WithAlpha(value.A * shown);
        }
    }

    [NotAuthored]
    public float Alpha
    {
        get => color.A;
        set => Color = color.WithAlpha(value);
    }

    /// <summary>Height of the letters, in units.</summary>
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

    /// <summary>At the side of the picture the text moves in, so that all of it can be read.</summary>
    public bool StaysInPicture { get; set; }

    /// <summary>It is gone where it would run through what an interface shows along the upper edge.</summary>
    public bool FadesAtTop { get; set; }

    /// <summary>The share that is left there, and far off.</summary>
    private float shown = 1;

    /// <summary>The label itself, for everything else that can be set; null before the object is shown for the first time.</summary>
    public Label? Label => label;

    /// <summary>Half the room that the text takes, in units: across and up, as the camera sees it.</summary>
    public Vector2 HalfSize => label.Alive() ? label.RoughSize * (sheet!.Transform.Scale.X / 2) : default;

    /// <summary>Others come first: its owner hides it while it lies on one of them.</summary>
    public bool GivesWay { get; set; }

    /// <summary>Whether the camera sees another text, that does not give way, where this one is.</summary>
    public bool LiesOnAnother(GameCamera camera)
    {
        var (middle, half) = InView(camera);
        for (int i = 0; i < active.Count; i++)
            if (active[i] is { GivesWay: false, text.Length: > 0, color.A: > 0.1f, shown: > 0.1f } other && other.InView(camera) is var (there, otherHalf)
                && MathF.Abs(there.X - middle.X) < half.X + otherHalf.X && MathF.Abs(there.Y - middle.Y) < half.Y + otherHalf.Y)
                return true;
        return false;
    }

    /// <summary>Its middle and half its size, in parts of the picture; far away where nobody sees it.</summary>
    private (Vector2 Middle, Vector2 Half) InView(GameCamera camera)
    {
        var place = sheet.Alive() ? sheet.Transform.Position : Transform.Position;
        var middle = camera.ToViewport(place);
        if (middle.Z <= 0 || middle is not { X: > -0.5f and < 1.5f, Y: > -0.5f and < 1.5f })
            return (new(float.MaxValue), default);
        var (half, eye) = (HalfSize, camera.Transform);
        var corner = camera.ToViewport(place + eye.Right * half.X + eye.Up * half.Y);
        return (new(middle.X, middle.Y), new(corner.X - middle.X, corner.Y - middle.Y));
    }

    protected override void Created()
    {
        // A copy of a live label has its sheet already.
        sheet = Object.Find("Text") ?? SceneObject.Create("Text", Transform, typeof(RectTransform));
        sheet.GetOrAdd<Canvas>().Kind = CanvasKind.World;
        // A canvas fits itself to the screen until it knows that it belongs to the world.
        var rect = (RectTransform)sheet.Transform;
        (rect.LocalPosition, rect.LocalScale, rect.Size) = (Vector3.Zero, new(1 / UnitsOfText), new(Widest, 2 * UnitsOfText));
        label = sheet.GetOrAdd<Label>();
        if (style.Length > 0)
            label.Style = style;
        (label.Text, label.Color, label.FontSize) = (text, color, height * UnitsOfText);
    }

    protected override void Activated() => active.Add(this);

    protected override void Deactivated() => active.Remove(this);

    /// <summary>Turns all labels to the viewer.</summary>
    internal static void FaceAll()
    {
        if (GameCamera.World.OrNull() is not { } camera)
            return;
        var turn = camera.Transform.Rotation;
        for (int i = 0; i < active.Count; i++)
        {
            var label = active[i];
            if (!label.sheet.Alive())
                continue;
            if (label.FacesCamera && label.sheet.Transform.Rotation != turn)
                label.sheet.Transform.Rotation = turn;
            if (label.FacesCamera)
                label.StayReadable(camera);
            if (label.StaysInPicture)
                label.MoveIn(camera);
            label.Fade(camera);
        }
    }

    private void StayReadable(GameCamera camera)
    {
        const float tolerance = 0.01f;
        float scale = GrowthToRead(camera, Transform.Position, height * Transform.Scale.Y) / UnitsOfText;
        if (MathF.Abs(sheet!.Transform.LocalScale.X - scale) > tolerance / UnitsOfText)
            sheet.Transform.LocalScale = new(scale);
    }

    /// <summary>Further off, and in a low window, letters would be too small to read: so many times larger they are, as far as there is room.</summary>
    /// <param name="height">Of the letters, in units.</param>
    public static float GrowthToRead(GameCamera camera, Vector3 place, float height)
    {
        const float fewestPixels = 16, most = 1.6f;
        float pixels = height * camera.PixelsOfUnit(place) / Screen.Scale;
        return pixels > 0 ? Math.Clamp(fewestPixels / pixels, 1, most) : 1;
    }

    /// <summary>Far off its bearer has gone into the haze; what is left of his name would be a dark speck in the sky.</summary>
    private void Fade(GameCamera camera)
    {
        const float whole = 0.885f, gone = 0.91f, near = 75, far = 95;
        float share = Maths.Clamp01((far - Vector3.Distance(Transform.Position, camera.Transform.Position)) / (far - near));
        if (FadesAtTop && share > 0)
            share *= Maths.Clamp01((gone - camera.ToViewport(Transform.Position).Y) / (gone - whole));
        if (share == shown)
            return;
        shown = share;
        Color = color;
    }

    private void MoveIn(GameCamera camera)
    {
        const float share = 0.94f, step = 50, narrowest = 8 * step;
        var rect = (RectTransform)sheet!.Transform;
        // In a narrow window a long sentence takes several lines.
        float room = share * Screen.Width / MathF.Max(camera.PixelsOfUnit(Transform.Position) * rect.Scale.X, 0.001f);
        float width = label!.PreferredWidth > room ? Math.Clamp(MathF.Floor(room / step) * step, narrowest, Widest) : Widest;
        if (rect.Width != width)
            rect.Size = rect.Size with { X = width };
        rect.Position = InPicture(camera, AboveButtons(camera, Transform.Position), label.RoughSize.X * rect.Scale.X);
    }

    /// <summary>Whoever stands just below the picture speaks over its lower edge, where buttons would cover his words.</summary>
    private static Vector3 AboveButtons(GameCamera camera, Vector3 place)
    {
        const float edge = 0.16f, farthest = 3;
        float height = camera.ToViewport(place).Y, unit = camera.ToViewport(place + camera.Transform.Up).Y - height;
        return unit > 0 && height < edge && (edge - height) / unit is < farthest and var steps ? place + camera.Transform.Up * steps : place;
    }

    /// <summary>Where a text can be read from end to end. Whoever is far outside the picture takes his words along: they are never cut.</summary>
    public static Vector3 InPicture(GameCamera camera, Vector3 place, float width)
    {
        const float margin = 0.02f, farthest = 4;
        var halfWidth = camera.Transform.Right * (width / 2);
        float middle = camera.ToViewport(place).X, half = camera.ToViewport(place + halfWidth).X - middle, room = half + margin;
        if (half <= 0 || room >= 0.5f)
            return place;
        float steps = (Math.Clamp(middle, room, 1 - room) - middle) / half;
        return MathF.Abs(steps) < farthest ? place + halfWidth * steps : place;
    }

    internal static void Reset() => active.Clear();
}
