using System.Numerics;

namespace Engine.Desktop;

/// <summary>Draws the interface as the engine describes it, without changing it.</summary>
public static partial class UiRenderer
{
    /// <summary>Factor between the scales at which pictures are baked, so that animations don't need a new picture for every frame.</summary>
    private const float ScaleStep = 1.25f;
    private static readonly List<DrawOnTop> raised = [];
    private static readonly List<(float Distance, Canvas Canvas, RectTransform Part)> inWorld = [];
    private static Canvas canvas = null!;

    /// <summary>Callback that draws the 3D models of the interface, or null once they have been drawn.</summary>
    private static Action? pendingModels;

    /// <summary>Number of draw calls and quads in the last frame.</summary>
    public static (int Calls, int Quads) Load { get; private set; }

    /// <summary>Draws all canvases, back to front.</summary>
    /// <param name="drawModels">Draws the 3D models of the interface. Called once, after the canvases behind them.</param>
    public static void Draw(Action? drawModels = null)
    {
        Draw(CanvasOrder.World, CanvasOrder.Main);
        pendingModels = drawModels;
        if (ModelStage.Shown.Count == 0)
            DrawModels();
        Draw(CanvasOrder.Main3D, CanvasOrder.FinalLayer);
        pendingModels = null;
        PaintAhead();
        Painter.EndFrame();
    }

    private static void DrawModels()
    {
        pendingModels?.Invoke();
        pendingModels = null;
    }

    /// <summary>Draws the canvases between two levels. Call this after the 3D scene has been drawn completely.</summary>
    public static void Draw(CanvasOrder from, CanvasOrder to)
    {
        // Renew the atlas only here, when everything that uses it has been drawn. Otherwise pictures would lose their positions.
        PictureAtlas.Renew();
        Painter.Refresh();
        UiBatch.Begin();
        UiBatch.Use(PictureAtlas.Texture);
        if (from == CanvasOrder.World)
            DrawWorld();
        foreach (var sheet in Canvas.Sorted())
            if (sheet.Kind != CanvasKind.World && sheet.Order >= from && sheet.Order <= to && IsShown(sheet))
                Draw(sheet, sheet.Rect);
        UiBatch.End();
        Load = from == CanvasOrder.World ? (UiBatch.DrawCalls, UiBatch.Quads) : (Load.Calls + UiBatch.DrawCalls, Load.Quads + UiBatch.Quads);
    }

    /// <summary>Draws the canvases in the world, far ones first. Leaves out those behind the camera.</summary>
    private static void DrawWorld()
    {
        if (Canvas.WorldView is not { } view)
            return;
        inWorld.Clear();
        foreach (var sheet in Canvas.Sorted())
        {
            if (sheet.Kind != CanvasKind.World || !IsShown(sheet))
                continue;
            if (!sheet.IsScattered)
                Add(sheet, sheet.Rect);
            else
                foreach (var part in sheet.Rect.Children)
                    if (part is RectTransform { Object.Active: true } rect)
                        Add(sheet, rect);
        }
        inWorld.Sort(static (a, b) => b.Distance.CompareTo(a.Distance));
        foreach (var (_, sheet, part) in inWorld)
            Draw(sheet, part);

        void Add(Canvas sheet, RectTransform part)
        {
            if (view.ToScreen(part.Position).Z is > 0 and var distance)
                inWorld.Add((distance, sheet, part));
        }
    }

    /// <summary>Returns whether a canvas must be drawn separately. A canvas inside another one is drawn as a part of it.</summary>
    private static bool IsShown(Canvas sheet) => sheet.Visible && sheet.Transform.Parent?.Object.GetInParents<Canvas>() is null;

    private static void Draw(Canvas sheet, RectTransform part)
    {
        canvas = sheet;
        raised.Clear();
        var screen = new Clip(new(-2), Screen.Size + new Vector2(2), 0);
        DrawTree(part, 1, screen);
        for (int i = 0; i < raised.Count; i++)
            DrawTree((RectTransform)raised[i].Transform, AlphaAbove(raised[i].Transform), screen, isRaised: true);
    }

    /// <param name="light">How much the mouse brightens the object, from 0 to 1.</param>
    private static void DrawTree(RectTransform rect, float alpha, Clip clip, bool isRaised = false, float light = 0)
    {
        var components = rect.Object.Components;
        Mask? mask = null;
        for (int i = 0; i < components.Count; i++)
            switch (components[i])
            {
                case { Enabled: false }:
                    break;
                case CanvasGroup group:
                    alpha *= group.Alpha;
                    break;
                case Mask found:
                    mask = found;
                    break;
                case Control { Light: > 0 } control:
                    light = control.Light;
                    break;
                case DrawOnTop onTop when !isRaised:
                    raised.Add(onTop);
                    return;
            }
        if (alpha <= 0.002f)
            return;
        RectSpace plane = default;
        bool hasPlane = false;
        if (mask is not null)
        {
            plane = new(rect, canvas);
            hasPlane = true;
            var area = rect.Area;
            Vector2 a = plane[area.Min], b = plane[area.Max];
            clip = clip.And(
                Vector2.Min(a, b), Vector2.Max(a, b), MathF.Min(mask.Radius * plane.Scale, MathF.Min(MathF.Abs(b.X - a.X), MathF.Abs(b.Y - a.Y)) / 2));
            if (clip.Max.X <= clip.Min.X || clip.Max.Y <= clip.Min.Y)
                return;
        }
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not Graphic { Enabled: true } graphic || graphic is TouchArea)
                continue;
            if (!hasPlane)
            {
                plane = new(rect, canvas);
                hasPlane = true;
            }
            var color = graphic.Color;
            var paint = new Paint { Color = color.WithAlpha(color.A * alpha), Clip = clip, Grayscale = graphic.Grayscale };
            if (paint.Color.A <= 0.002f)
                continue;
            switch (graphic)
            {
                case Image image:
                    DrawImage(image, plane, paint, light);
                    break;
                case Label label:
                    DrawLabel(label, plane, paint, alpha);
                    break;
                case UiSparks sparks:
                    DrawSparks(sparks, plane, paint);
                    break;
                case MeshGraphic mesh:
                    DrawMesh(mesh, plane, paint);
                    break;
                case ModelStage when pendingModels is not null:
                    UiBatch.End();
                    DrawModels();
                    UiBatch.Begin();
                    break;
            }
        }
        var children = rect.Children;
        for (int i = 0; i < children.Count; i++)
            if (children[i] is RectTransform { Object.Active: true } child)
                DrawTree(child, alpha, clip, light: light);
    }

    private static float AlphaAbove(Transform from)
    {
        float alpha = 1;
        for (var t = from.Parent; t is not null; t = t.Parent)
            if (t.Object.Get<CanvasGroup>() is { Enabled: true } group)
                alpha *= group.Alpha;
        return alpha;
    }

    /// <summary>Returns the scale at which to bake pictures. It differs from the canvas's own by a whole number of scale steps.</summary>
    private static float BakedScale(in RectSpace plane)
    {
        float ownScale = canvas.PixelFactor;
        float steps = MathF.Round(MathF.Log(MathF.Max(plane.Scale, 0.001f) / ownScale) / MathF.Log(ScaleStep));
        return steps == 0 ? ownScale : ownScale * MathF.Pow(ScaleStep, steps);
    }

    private static void DrawMesh(MeshGraphic graphic, in RectSpace plane, in Paint paint)
    {
        var mesh = graphic.Built(plane.Scale > 0 ? 1 / plane.Scale : 1);
        var uv = Painter.White.Uv;
        var middle = new Vector2(uv.X + uv.Z, uv.Y + uv.W) / 2;
        UiBatch.Use(PictureAtlas.Texture);
        for (int i = 0; i + 2 < mesh.Indices.Count; i += 3)
        {
            var (a, colorA) = mesh.Vertices[mesh.Indices[i]];
            var (b, colorB) = mesh.Vertices[mesh.Indices[i + 1]];
            var (c, colorC) = mesh.Vertices[mesh.Indices[i + 2]];
            UiBatch.Triangle(plane[a], plane[b], plane[c], middle, middle, middle, colorA * paint.Color, colorB * paint.Color, colorC * paint.Color, paint);
        }
    }
}
