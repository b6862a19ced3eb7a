using System.Collections.Concurrent;
using System.Numerics;
using System.Runtime.CompilerServices;
using Raylib_cs;

namespace Engine.Desktop;

public static partial class UiRenderer
{
    /// <summary>Texture of a sprite whose pixels the game writes itself.</summary>
    private sealed class PixelTexture
    {
        public uint Id;
        public int Version = -1;

        /// <summary>Queues the texture when the sprite is no longer used, because only the thread that draws may free it.</summary>
        ~PixelTexture() => unusedTextures.Enqueue(Id);
    }

    /// <summary>Textures of sprites that no longer exist, such as the maps of other worlds.</summary>
    private static readonly ConcurrentQueue<uint> unusedTextures = new();

    /// <summary>How strongly an element is highlighted under the mouse, from 0 to 1.</summary>
    private const float MouseGain = 0.25f;

    /// <summary>Position (0 to 1) of the light that moves across the current image, or a negative value if there is none.</summary>
    private static float gleamPosition = -1;

    private static void DrawImage(Image image, in RectSpace plane, Paint paint, float light)
    {
        var area = image.Rect.Area;
        if (area.Width <= 0 || area.Height <= 0 || image.Fill != Fill.All && image.FillAmount <= 0)
            return;
        paint.Additive = image.Additive;
        if (image.Outline > 0)
        {
            var rim = paint with { Color = image.OutlineColor.WithAlpha(image.OutlineColor.A * paint.Color.A), Silhouette = true };
            for (int i = 0; i < 8; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
                DrawPicture(image, plane, area with { X = area.X + cos * image.Outline, Y = area.Y + sin * image.Outline }, rim);
            }
        }
        DrawPicture(image, plane, area, paint);
        if (light > 0 && !image.Additive)
            DrawPicture(image, plane, area, paint with { Color = paint.Color.WithAlpha(paint.Color.A * light * MouseGain), Additive = true });
        if (image.OwnMaterial?.GetFloat("_ShineLocation") is > 0 and < 1 and var shine)
        {
            gleamPosition = shine;
            DrawPicture(image, plane, area, paint with { Color = Color.White.WithAlpha(0.4f * paint.Color.A), Silhouette = true, Additive = true });
            gleamPosition = -1;
        }
    }

    /// <summary>Share of a spark's life during which its color changes from the fresh one to the normal one.</summary>
    private const float FreshShare = 0.3f;

    private static void DrawSparks(UiSparks graphic, in RectSpace plane, Paint paint)
    {
        paint.Additive = graphic.Additive;
        int size = IconSize(graphic.Size.Y * BakedScale(plane));
        UiBatch.Use(PictureAtlas.Texture);
        var picture = graphic.Picture.Kind == SpriteKind.Panel ? Painter.Panel(graphic.Picture, size, size, 1) : Painter.Icon(graphic.Picture, size);
        var color = paint.Color;
        foreach (var spark in graphic.Sparks)
        {
            // Sparks fade in quickly and out slowly.
            float progress = spark.Age / spark.Life, half = spark.Size / 2;
            var tint = graphic.FreshColor is { } fresh ? Color.Lerp(fresh, color, MathF.Min(1, progress / FreshShare)) : color;
            paint.Color = tint.WithAlpha(color.A * MathF.Min(1, MathF.Min(progress * 6, (1 - progress) * 1.6f)));
            var at = spark.Position;
            UiBatch.Quad(
                plane[at.X - half, at.Y + half], plane[at.X + half, at.Y + half], plane[at.X + half, at.Y - half],
                plane[at.X - half, at.Y - half], picture.Uv, paint, paint.Color);
        }
    }

    private static void DrawPicture(Image image, in RectSpace plane, Rect area, in Paint paint)
    {
        switch (image.Sprite)
        {
            case null:
                UiBatch.Use(PictureAtlas.Texture);
                Piece(image, plane, area, area, Painter.White.Uv, paint);
                break;
            case { Kind: SpriteKind.Panel } sprite:
                DrawPanel(image, sprite, plane, area, paint);
                break;
            case { Kind: SpriteKind.Icon } sprite:
                if (image.KeepAspect)
                {
                    float side = MathF.Min(area.Width, area.Height);
                    area = new(area.Center.X - side / 2, area.Center.Y - side / 2, side, side);
                }
                int size = IconSize(image, plane, area);
                UiBatch.Use(PictureAtlas.Texture);
                var icon = Painter.Icon(sprite, size);
                var whole = Around(Snapped(plane, area, size, size), icon, size, size);
                Piece(image, plane, area, whole, Part(icon.Uv, image.Part), paint);
                break;
            case { Kind: SpriteKind.Pixels } sprite:
                if (image.KeepAspect)
                    area = Inside(area, sprite.PixelWidth * image.Part.Z / MathF.Max(0.0001f, sprite.PixelHeight * image.Part.W));
                UiBatch.Use(TextureOf(sprite));
                Piece(image, plane, area, area, Part(new(0, 0, 1, 1), image.Part), paint);
                break;
        }
    }

    private static void DrawPanel(Image image, Sprite sprite, in RectSpace plane, Rect area, in Paint paint)
    {
        DrawBoard(image, sprite, plane, area, paint);
        var recipe = Theme.Current.Panel(sprite.Name);
        if (recipe.Lamp.A <= 0 || gleamPosition >= 0 || paint.Silhouette)
            return;
        // Draw the light of the lamp separately, so that the picture of the panel can still be stretched.
        float rim = recipe.Rim;
        var face = new Rect(area.X + rim, area.Y + rim, area.Width - 2 * rim, area.Height - 2 * rim);
        Piece(image, plane, area, face, Painter.Lamplight.Uv, paint with { Color = paint.Color * recipe.Lamp });
    }

    private static void DrawBoard(Image image, Sprite sprite, in RectSpace plane, Rect area, in Paint paint)
    {
        UiBatch.Use(PictureAtlas.Texture);
        var (panel, width, height) = PanelFor(sprite, plane, area);
        // Panels that are much larger than the window were painted at a reduced size, so they can't be aligned to pixels.
        var snapped = width + 1 < area.Width * plane.Scale ? area : Snapped(plane, area, width, height);
        // Without a margin, the picture covers exactly the panel.
        bool isExact = panel.SliceX == 0 && panel.Offset.X == 0;
        var whole = isExact ? snapped : Around(snapped, panel, width, height);
        if (panel.SliceX == 0 && panel.SliceY == 0)
        {
            // Leave out half a pixel at each edge. Otherwise a stretched picture would include the empty rim in the atlas.
            var half = new Vector2(panel.Uv.Z - panel.Uv.X, panel.Uv.W - panel.Uv.Y) / new Vector2(panel.Width, panel.Height) / 2;
            Piece(image, plane, area, whole, panel.Width < width ? panel.Uv + new Vector4(half, -half.X, -half.Y) : panel.Uv, paint);
            return;
        }
        float unitsX = snapped.Width / width, unitsY = snapped.Height / height;
        Span<float> x = [whole.X, whole.X + panel.SliceX * unitsX, whole.X + whole.Width - panel.SliceX * unitsX, whole.X + whole.Width];
        Span<float> y = [whole.Y + whole.Height, whole.Y + whole.Height - panel.SliceY * unitsY, whole.Y + panel.SliceY * unitsY, whole.Y];
        var uv = panel.Uv;
        float sliceU = (uv.Z - uv.X) * panel.SliceX / panel.Width, sliceV = (uv.W - uv.Y) * panel.SliceY / panel.Height;
        Span<float> u = [uv.X, uv.X + sliceU, uv.Z - sliceU, uv.Z];
        Span<float> v = [uv.Y, uv.Y + sliceV, uv.W - sliceV, uv.W];
        for (int row = 0; row < 3; row++)
            for (int column = 0; column < 3; column++)
                if (x[column + 1] > x[column] && y[row] > y[row + 1])
                    Piece(
                        image, plane, area, new(x[column], y[row + 1], x[column + 1] - x[column], y[row] - y[row + 1]),
                        new(u[column], v[row], u[column + 1], v[row + 1]), paint);
    }

    /// <summary>Aligns a rectangle to whole pixels, so that its edges are sharp. Doesn't change rectangles that are rotated or being scaled.</summary>
    private static Rect Snapped(in RectSpace plane, Rect area, int width, int height)
    {
        if (!plane.IsUpright || MathF.Abs(plane.Scale - canvas.PixelFactor) > 0.0005f)
            return area;
        var corner = plane[area.X, area.Y + area.Height];
        var shift = (new Vector2(MathF.Round(corner.X), MathF.Round(corner.Y)) - corner) / plane.Scale;
        float newWidth = width / plane.Scale, newHeight = height / plane.Scale;
        return new(area.X + shift.X, area.Y + area.Height + shift.Y - newHeight, newWidth, newHeight);
    }

    /// <summary>Adds the margin of the baked picture to a rectangle.</summary>
    private static Rect Around(Rect area, Region region, int width, int height)
    {
        float unitsX = area.Width / width, unitsY = area.Height / height;
        float left = -region.Offset.X * unitsX, top = -region.Offset.Y * unitsY;
        return new(area.X - left, area.Y - top, area.Width + 2 * left, area.Height + 2 * top);
    }

    private static Rect Inside(Rect area, float aspect)
    {
        float width = MathF.Min(area.Width, area.Height * aspect), height = width / aspect;
        return new(area.Center.X - width / 2, area.Center.Y - height / 2, width, height);
    }

    /// <summary>Returns the texture coordinates of a part of a picture.</summary>
    /// <param name="uv">Texture coordinates of the whole picture. Y points down.</param>
    /// <param name="part">Position and size of the part, as shares of the picture. Y points up.</param>
    private static Vector4 Part(Vector4 uv, Vector4 part)
    {
        float width = uv.Z - uv.X, height = uv.W - uv.Y;
        return new(uv.X + part.X * width, uv.W - (part.Y + part.W) * height, uv.X + (part.X + part.Z) * width, uv.W - part.Y * height);
    }

    /// <summary>Draws a piece of an image, cut to the part that is filled.</summary>
    private static void Piece(Image image, in RectSpace plane, Rect area, Rect piece, Vector4 uv, in Paint paint)
    {
        if (gleamPosition >= 0)
        {
            Gleam(plane, area, piece, uv, paint);
            return;
        }
        if (image.Fill == Fill.Radial && image.FillAmount < 1)
        {
            Sector(plane, area, piece, uv, image.FillAmount, paint);
            return;
        }
        Vector2 min = piece.Min, max = piece.Max;
        if (image.Fill != Fill.All && image.FillAmount < 1)
        {
            switch (image.Fill)
            {
                case Fill.FromLeft:
                    max.X = MathF.Min(max.X, area.X + area.Width * image.FillAmount);
                    break;
                case Fill.FromRight:
                    min.X = MathF.Max(min.X, area.X + area.Width * (1 - image.FillAmount));
                    break;
                case Fill.FromBottom:
                    max.Y = MathF.Min(max.Y, area.Y + area.Height * image.FillAmount);
                    break;
                case Fill.FromTop:
                    min.Y = MathF.Max(min.Y, area.Y + area.Height * (1 - image.FillAmount));
                    break;
            }
            if (max.X <= min.X || max.Y <= min.Y)
                return;
            Vector2 from = UvAt(piece, uv, new(min.X, max.Y)), to = UvAt(piece, uv, new(max.X, min.Y));
            uv = new(from, to.X, to.Y);
        }
        UiBatch.Quad(plane[min.X, max.Y], plane[max.X, max.Y], plane[max.X, min.Y], plane[min.X, min.Y], uv, paint, paint.Color);
    }

    /// <summary>Draws the moving light: a horizontal band of the piece that is brightest in its middle.</summary>
    private static void Gleam(in RectSpace plane, Rect area, Rect piece, Vector4 uv, in Paint paint)
    {
        float half = area.Height * 0.24f, middle = area.Y + area.Height + half - gleamPosition * (area.Height + 2 * half);
        ReadOnlySpan<float> edges = [middle + half, middle, middle - half];
        for (int i = 0; i < 2; i++)
        {
            float top = MathF.Min(edges[i], piece.Max.Y), bottom = MathF.Max(edges[i + 1], piece.Min.Y);
            if (top <= bottom)
                continue;
            Vector2 from = UvAt(piece, uv, new(piece.Min.X, top)), to = UvAt(piece, uv, new(piece.Max.X, bottom));
            UiBatch.Quad(plane[piece.Min.X, top], plane[piece.Max.X, top], plane[piece.Max.X, bottom], plane[piece.Min.X, bottom],
                new(from, to.X, to.Y), paint with { Color = At(top, paint) }, At(bottom, paint));
        }

        Color At(float y, in Paint paint) => paint.Color.WithAlpha(paint.Color.A * MathF.Max(0, 1 - MathF.Abs(y - middle) / half));
    }

    private static Vector2 UvAt(Rect piece, Vector4 uv, Vector2 point) => new(
        uv.X + (uv.Z - uv.X) * (point.X - piece.X) / piece.Width,
        uv.W + (uv.Y - uv.W) * (point.Y - piece.Y) / piece.Height);

    /// <summary>Draws the part of a piece inside a sector that starts at the top and grows clockwise around the center of the image.</summary>
    private static void Sector(in RectSpace plane, Rect area, Rect piece, Vector4 uv, float amount, in Paint paint)
    {
        const int maxSteps = 48;
        var center = area.Center;
        float range = area.Width + area.Height;
        int steps = Math.Max(1, (int)MathF.Ceiling(maxSteps * amount));
        Span<Vector2> polygon = stackalloc Vector2[12];
        for (int i = 0; i < steps; i++)
        {
            polygon[0] = center;
            polygon[1] = center + Direction(amount * i / steps) * range;
            polygon[2] = center + Direction(amount * (i + 1) / steps) * range;
            DrawPolygon(plane, center, piece, uv, polygon, 3, default, paint);
        }
        // Both straight edges fade out within one pixel. Otherwise they would be jagged.
        float pixel = 1 / MathF.Max(plane.Scale, 0.001f);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            var edge = Direction(side < 0 ? 0 : amount);
            var outward = new Vector2(edge.Y, -edge.X) * side;
            polygon[0] = center;
            polygon[1] = center + edge * range;
            polygon[2] = polygon[1] + outward * pixel;
            polygon[3] = center + outward * pixel;
            DrawPolygon(plane, center, piece, uv, polygon, 4, outward / pixel, paint);
        }

        static Vector2 Direction(float share)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * share);
            return new(sin, cos);
        }
    }

    /// <summary>Draws the part of a piece inside a convex polygon.</summary>
    /// <param name="polygon">The corners. Needs space for four more, and is overwritten.</param>
    /// <param name="fade">
    /// Direction in which the polygon fades out, starting at <paramref name="center"/>. The length is the loss of opacity per unit; 0 for a solid polygon.
    /// </param>
    private static void DrawPolygon(
        in RectSpace plane, Vector2 center, Rect piece, Vector4 uv, Span<Vector2> polygon, int count, Vector2 fade, in Paint paint)
    {
        Span<Vector2> spare = stackalloc Vector2[12];
        count = Cut(polygon, spare, count, 0, piece.X, 1);
        count = Cut(spare, polygon, count, 0, piece.X + piece.Width, -1);
        count = Cut(polygon, spare, count, 1, piece.Y, 1);
        count = Cut(spare, polygon, count, 1, piece.Y + piece.Height, -1);
        for (int k = 2; k < count; k++)
            UiBatch.Triangle(plane[polygon[0]], plane[polygon[k - 1]], plane[polygon[k]],
                UvAt(piece, uv, polygon[0]), UvAt(piece, uv, polygon[k - 1]), UvAt(piece, uv, polygon[k]),
                At(polygon[0], paint), At(polygon[k - 1], paint), At(polygon[k], paint), paint);

        Color At(Vector2 point, in Paint paint) => paint.Color.WithAlpha(paint.Color.A * (1 - Vector2.Dot(point - center, fade)));
    }

    /// <summary>Cuts a polygon along a vertical or horizontal line and keeps one side of it. Returns the number of its corners.</summary>
    private static int Cut(ReadOnlySpan<Vector2> from, Span<Vector2> to, int count, int axis, float line, int side)
    {
        int kept = 0;
        for (int i = 0; i < count; i++)
        {
            Vector2 a = from[i], b = from[(i + 1) % count];
            float distanceA = (a[axis] - line) * side, distanceB = (b[axis] - line) * side;
            if (distanceA >= 0)
                to[kept++] = a;
            if (distanceA >= 0 != distanceB >= 0)
                to[kept++] = Vector2.Lerp(a, b, distanceA / (distanceA - distanceB));
        }
        return kept;
    }

    private static unsafe uint TextureOf(Sprite sprite)
    {
        var texture = (PixelTexture)(sprite.Baked ??= new PixelTexture());
        if (texture.Version == sprite.Version)
            return texture.Id;
        texture.Version = sprite.Version;
        // The batch expects colors that are already multiplied by their opacity.
        var pixels = sprite.Pixels!.AsSpan();
        var ready = new byte[pixels.Length];
        for (int i = 0; i < pixels.Length; i += 4)
        {
            int alpha = pixels[i + 3];
            ready[i] = (byte)(pixels[i] * alpha / 255);
            ready[i + 1] = (byte)(pixels[i + 1] * alpha / 255);
            ready[i + 2] = (byte)(pixels[i + 2] * alpha / 255);
            ready[i + 3] = (byte)alpha;
        }
        UiBatch.Flush();
        fixed (byte* data = ready)
        {
            if (texture.Id != 0)
                Rlgl.UpdateTexture(texture.Id, 0, 0, sprite.PixelWidth, sprite.PixelHeight, PixelFormat.UncompressedR8G8B8A8, data);
            else
            {
                while (unusedTextures.TryDequeue(out uint old))
                    Rlgl.UnloadTexture(old);
                texture.Id = Rlgl.LoadTexture(data, sprite.PixelWidth, sprite.PixelHeight, PixelFormat.UncompressedR8G8B8A8, 1);
                Rlgl.TextureParameters(texture.Id, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
                Rlgl.TextureParameters(texture.Id, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
                Rlgl.TextureParameters(texture.Id, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_CLAMP);
                Rlgl.TextureParameters(texture.Id, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_CLAMP);
            }
        }
        return texture.Id;
    }
}
