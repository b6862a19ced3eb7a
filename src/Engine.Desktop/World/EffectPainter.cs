using System.Numerics;

namespace Engine.Desktop;

/// <summary>Converts the engine's visual effects to quads in the <see cref="EffectBatch"/>.</summary>
internal static class EffectPainter
{
    private static readonly List<ParticleSystem> systems = [];
    private static readonly Vector4 solid = ParticlePictures.Uv(ParticlePicture.Solid);

    /// <summary>Maximum distance that a picture is moved toward the camera to keep its lower edge above the ground.</summary>
    private const float MaxShiftToCamera = 1.6f;

    /// <summary>Like <see cref="MaxShiftToCamera"/>, but for flashes, which are larger and may briefly cover what is in front of them.</summary>
    private const float MaxFlashShiftToCamera = 5;

    /// <param name="withShadowDiscs">Whether to draw soft dark discs under actors, for frames without real shadows.</param>
    public static void DrawGround(CameraRole role, in Frustum frustum, bool withShadowDiscs)
    {
        if (withShadowDiscs)
            foreach (var renderer in Renderer.Active)
                // Draw one disc per actor, and none for its equipment.
                if (renderer is SkinnedRenderer { CastsShadow: true, Skeleton: { } skeleton } skinned && ReferenceEquals(skinned.Data, skeleton.Model)
                    && renderer.IsVisible && !Terrain.Hides(skeleton.Transform.Position))
                    DrawShadowDisc(renderer);
        DrawShapes(role, frustum, thatWarn: false);
    }

    /// <summary>Draws danger zones, which must not be hidden by other effects.</summary>
    public static void DrawWarnings(CameraRole role, in Frustum frustum) => DrawShapes(role, frustum, thatWarn: true);

    /// <summary>Draws dangerous projectiles, which must not be hidden by danger zones either.</summary>
    public static void DrawDangerousProjectiles()
    {
        foreach (var system in systems)
            if (system.SortingOrder >= ParticleSystem.OverWarnings)
                Draw(system);
    }

    private static void DrawShapes(CameraRole role, in Frustum frustum, bool thatWarn)
    {
        if (GroundShape.Active.Count == 0)
            return;
        EffectBatch.Use(GroundPictures.Texture);
        foreach (var shape in GroundShape.Active)
            if (shape.Over > 0 == thatWarn && IsShown(shape, role) && frustum.Touches(shape.Bounds))
            {
                EffectBatch.Opacity = StepsBack.OpacityOf(shape, shape.CoveredRadius);
                MarkPainter.Draw(shape);
            }
        EffectBatch.Opacity = 1;
        EffectBatch.Use(ParticlePictures.Texture);
    }

    private static bool IsShown(Component effect, CameraRole role) =>
        GameCamera.RoleFor(effect.Object.Layer) == role && (role != CameraRole.World || !Terrain.Hides(effect.Transform.Position));

    private static void DrawShadowDisc(Renderer renderer)
    {
        var bounds = renderer.Bounds;
        float half = MathF.Min(bounds.Size.X, bounds.Size.Z) * 0.45f;
        var middle = renderer.Transform.Position + new Vector3(0, 0.03f, 0);
        Vector3 x = new(half, 0, 0), z = new(0, 0, half);
        uint shade = EffectBatch.Pack(new(0.05f, 0.06f, 0.12f, 0.55f), additive: false);
        EffectBatch.Quad(middle - x + z, middle + x + z, middle + x - z, middle - x - z, ParticlePictures.Uv(ParticlePicture.Soft), shade, shade);
    }

    public static void DrawInAir(CameraRole role)
    {
        // Shadows on the ground and backdrops are behind all other effects.
        DrawSprites(role, facingCamera: false);
        foreach (var line in LineRenderer.Active)
        {
            if (!IsShown(line, role))
                continue;
            EffectBatch.Opacity = StepsBack.OpacityOf(line);
            if (line.IsFlat)
                DrawFlat(line);
            else
                Draw(line);
        }
        foreach (var trail in TrailRenderer.Active)
            if (IsShown(trail, role))
            {
                EffectBatch.Opacity = StepsBack.OpacityOf(trail);
                Draw(trail);
            }
        EffectBatch.Opacity = 1;
        systems.Clear();
        foreach (var system in ParticleSystem.Active)
            if (system.Count > 0 && system.Model.Length == 0 && IsShown(system, role))
                systems.Add(system);
        systems.Sort(static (a, b) => a.SortingOrder != b.SortingOrder
            ? a.SortingOrder.CompareTo(b.SortingOrder)
            : Vector3.DistanceSquared(b.Transform.Position, EffectBatch.Eye).CompareTo(Vector3.DistanceSquared(a.Transform.Position, EffectBatch.Eye)));
        foreach (var system in systems)
            if (system.SortingOrder < ParticleSystem.OverWarnings)
                Draw(system);
        DrawSprites(role, facingCamera: true);
        if (role != CameraRole.World)
            return;
        foreach (var (from, to, color, _) in DebugDraw.Rays)
            EffectBatch.Band(from, to, 0.05f, 0.05f, solid, EffectBatch.Pack(color, additive: false), EffectBatch.Pack(color, additive: false));
    }

    /// <summary>
    /// Draws the particles of a system. If they have an outline or a bright core, each layer is drawn for all particles before the next
    /// one, so that overlapping particles merge into one shape with one outline.
    /// </summary>
    private static void Draw(ParticleSystem system)
    {
        if (system.Ink is { } ink)
            DrawLayer(system, ink, 1, system.BandWidth > 0 ? system.InkWidth + 2 * system.BandWidth : 2 * system.InkWidth, 0);
        if (system.BandWidth > 0)
            DrawLayer(system, system.Band, 1, 2 * system.BandWidth, 0);
        DrawLayer(system, own: null, 1, 0, 0);
        if (system.Heart is { } heart)
            DrawLayer(system, heart, system.HeartSize, 0, system.HeartLift);
    }

    /// <summary>Draws one layer of a particle system. Layers inside the particles shrink before the rest.</summary>
    /// <param name="own">Color of the layer, or null for the particles' own colors.</param>
    /// <param name="share">Size of the layer, as a share of the particles' size.</param>
    /// <param name="lift">Offset upward, as a share of the particles' size.</param>
    private static void DrawLayer(ParticleSystem system, Color? own, float share, float wider, float lift)
    {
        var uv = ParticlePictures.Uv(system.Picture);
        var transform = system.Transform;
        float scale = system.IsLocal ? transform.Scale.X : 1, opacity = WorldRenderer.OpacityOf(system);
        float maxShift = system.Picture == ParticlePicture.Burst ? MaxFlashShiftToCamera : MaxShiftToCamera;
        bool isInside = share < 1;
        for (int i = 0; i < system.Count; i++)
        {
            ref readonly var p = ref system.Particles[i];
            float progress = p.Age / p.Life;
            var color = own ?? p.Color;
            if (system.ColorOverLife is { } colors)
                color *= colors[progress];
            uint packed = EffectBatch.Pack(color.WithAlpha(color.A * opacity), system.Additive);
            float size = p.Size * scale * (system.SizeOverLife?[progress] ?? 1);
            if (packed == 0 || size <= 0.001f)
                continue;
            var at = system.IsLocal ? transform.Point(p.Position) : p.Position;
            float width = size * (isInside ? share * (1 - progress * progress) : 1) + wider;
            if (system.Stretch > 0)
            {
                var direction = (system.IsLocal ? transform.Direction(p.Velocity) : p.Velocity) * system.Stretch;
                float length = MathF.Max(direction.Length(), size);
                var half = direction.Unit() * ((length * (isInside ? share : 1) + wider) / 2);
                EffectBatch.Band(at - half, at + half, width, width, uv, packed, packed);
            }
            else
                EffectBatch.Billboard(
                    EffectBatch.OutOfGround(at, size / 2, p.Ground, maxShift) + EffectBatch.Up * (lift * size), new(width), p.Turn, uv, packed);
        }
    }

    /// <summary>
    /// Returns the texture coordinates and the width factor of a line. Light needs twice the width because of its soft edges. Ropes and webs
    /// have hard edges.
    /// </summary>
    private static (Vector4 Uv, float Wider) Across(bool isLight) => isLight ? (ParticlePictures.SoftBand, 2) : (solid, 1);

    private static void Draw(TrailRenderer trail)
    {
        var points = trail.Points;
        var (uv, wider) = Across(trail.Additive);
        int count = points.Count;
        if (count == 0)
            return;
        // Go from the newest point to the oldest. While the trail is emitted, the object's own position is the newest point.
        for (int i = trail.Emits ? count : count - 1, first = i; i >= 0; i--)
        {
            float age = i == count ? 0 : (float)(Time.Now - points[i].Born) / trail.Life;
            EffectBatch.Ribbon(i == first, PointAt(i), PointAt(i - 1) - PointAt(i + 1), float.Lerp(trail.Width, trail.EndWidth, age) * wider, uv,
                EffectBatch.Pack(Color.Lerp(trail.Color, trail.EndColor, age), trail.Additive));
        }

        Vector3 PointAt(int i) => i >= count ? trail.Emits ? trail.Transform.Position : points[^1].Position : points[Math.Max(0, i)].Position;
    }

    private static void Draw(LineRenderer line)
    {
        int count = line.Points.Count;
        var (uv, wider) = Across(line.Additive);
        if (line.Tiling <= 0)
        {
            float end = line.EndWidth < 0 ? line.Width : line.EndWidth;
            for (int i = 0; i < count; i++)
            {
                float progress = i / MathF.Max(1, count - 1);
                EffectBatch.Ribbon(
                    i == 0, PointAt(i), PointAt(i + 1) - PointAt(i - 1), float.Lerp(line.Width, end, progress) * (line.WidthAlong?[progress] ?? 1) * wider, uv,
                    EffectBatch.Pack(Color.Lerp(line.Color, line.EndColor, progress), line.Additive));
            }
            return;
        }
        for (int i = 0; i + 1 < count; i++)
        {
            Vector3 a = PointAt(i), b = PointAt(i + 1);
            uint from = EffectBatch.Pack(Color.Lerp(line.Color, line.EndColor, i / (count - 1f)), line.Additive);
            uint to = EffectBatch.Pack(Color.Lerp(line.Color, line.EndColor, (i + 1) / (count - 1f)), line.Additive);
            // Leave out the second half of every period, which results in stripes.
            float length = Vector3.Distance(a, b), period = 1 / line.Tiling, offset = line.Offset - line.StripeSpeed * (float)(Time.Now % 1000);
            for (float at = -(offset - MathF.Floor(offset)) * period; at < length; at += period)
            {
                float begin = MathF.Max(0, at), end = MathF.Min(length, at + period / 2);
                if (end > begin)
                    EffectBatch.Band(
                        Vector3.Lerp(a, b, begin / length), Vector3.Lerp(a, b, end / length), line.Width * wider, line.Width * wider, uv, from, to);
            }
        }

        Vector3 PointAt(int i)
        {
            var point = line.Points[Math.Clamp(i, 0, count - 1)];
            return line.InWorld ? point : line.Transform.Point(point);
        }
    }

    private static void DrawFlat(LineRenderer line)
    {
        const float maxDistance = 110, minOpacity = 0.12f, minWidthShare = 0.3f, maxHeight = 0.3f;
        float distance = 0;
        (Vector3 Left, Vector3 Right, uint Color) before = default;
        for (int i = 0; i < line.Points.Count; i++)
        {
            var here = line.Points[i];
            var direction = line.Points[Math.Min(i + 2, line.Points.Count - 1)] - line.Points[Math.Max(0, i - 2)];
            if (i > 0)
                distance += Vector3.Distance(here, line.Points[i - 1]);
            if (Vector3.DistanceSquared(here, EffectBatch.Eye) > maxDistance * maxDistance)
            {
                before.Color = 0;
                continue;
            }
            float wave = 0.5f + 0.5f * MathF.Cos(MathF.Tau * (distance * line.Tiling - line.Offset - line.StripeSpeed * (float)(Time.Now % 1000)));
            var side = Vector3.Cross(Vector3.UnitY, direction).Unit() * (line.Width / 2 * float.Lerp(minWidthShare, 1, wave));
            // On a slope, half of a horizontal band would be buried, and the other half would hang in the air.
            if (MathF.Abs(here.Y - Terrain.HeightAt(here)) < maxHeight)
                side.Y = (Terrain.HeightAt(here + side) - Terrain.HeightAt(here - side)) / 2;
            uint color = EffectBatch.Pack(line.Color.WithAlpha(line.Color.A * float.Lerp(minOpacity, 1, wave * wave)), line.Additive);
            if (before.Color != 0)
                EffectBatch.Quad(before.Left, here + side, here - side, before.Right, ParticlePictures.SoftBand, before.Color, color);
            before = (here + side, here - side, color);
        }
    }

    private static void DrawSprites(CameraRole role, bool facingCamera)
    {
        foreach (var sprite in SpriteRenderer.Active)
        {
            if (sprite.FacesCamera != facingCamera || sprite.Sprite is not { } picture || !IsShown(sprite, role))
                continue;
            const int bakedPixels = 96;
            var region = picture.Kind == SpriteKind.Panel ? Painter.Panel(picture, bakedPixels, bakedPixels, 1) : Painter.Icon(picture, bakedPixels);
            EffectBatch.Use(PictureAtlas.Texture);
            float size = sprite.Size * sprite.Transform.Scale.Y;
            uint color = EffectBatch.Pack(sprite.Color, additive: false);
            if (facingCamera)
                EffectBatch.Billboard(sprite.Transform.Position, new(size * region.Width / region.Height, size), 0, region.Uv, color);
            else
            {
                Vector3 at = sprite.Transform.Position, x = sprite.Transform.Right * (size / 2), y = sprite.Transform.Up * (size / 2);
                EffectBatch.Quad(at - x + y, at + x + y, at + x - y, at - x - y, region.Uv, color, color);
            }
        }
        EffectBatch.Use(ParticlePictures.Texture);
    }
}
