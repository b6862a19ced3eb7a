using System.Numerics;

namespace Engine.Desktop;

// Finds the objects that are visible in a frame, and decides how each of them is drawn.
public static unsafe partial class WorldRenderer
{
    /// <summary>Height above which actors and objects get a hole through which the hero can be seen.</summary>
    private const float GiantHeight = 3.1f;

    /// <summary>Height of the water if there is none. With a much lower value, the shaders of outlines would exceed the range of numbers.</summary>
    private const float NoWater = -1000;

    /// <summary>How many units closer to the camera the hero is drawn in a crowd for each unit of height, so that other actors don't cover him.</summary>
    private const float CrowdDepth = 5.5f;

    /// <summary>
    /// Rims around the hero in a crowd and in boss fights, the outer one first. On every background, one of them is visible. `Width` is a
    /// factor for the width of his own outline.
    /// </summary>
    private static readonly (DrawGroup Group, Vector3 Color, float Width)[] heroRims =
        [(DrawGroup.OuterRim, new(0.07f, 0.05f, 0.12f), 7.5f), (DrawGroup.InnerRim, new(1, 0.9f, 0.66f), 5.5f)];

    /// <summary>Width in pixels of the line around marked objects, outside their own outline.</summary>
    private const float MarkWidth = 4.6f;

    /// <summary>Material of particles that are 3D models. They have an outline, as actors do.</summary>
    private static readonly Material particleMaterial = new() { Name = "Particles", Outline = 1.3f };

    /// <summary>Transparent objects, the farthest first.</summary>
    private static readonly List<(float Distance, GpuMesh Mesh, Blend Blend, int Index)> transparent = [];

    /// <summary>Large objects that are faded at the moment.</summary>
    private static readonly List<(float Distance, GpuMesh Mesh, int Index, bool HasHole)> faded = [];

    /// <summary>Water and lava.</summary>
    private static readonly List<(GpuMesh Mesh, int Index, bool IsAtHero)> flows = [];

    /// <summary>An object that is visible, or whose shadow is.</summary>
    /// <param name="FirstBone">Index of its first bone in <see cref="Instances"/>, or 0 if it has none.</param>
    /// <param name="Distance">Squared distance from the camera.</param>
    /// <param name="Opacity">Below 1 if the object fades because it hides the hero.</param>
    private readonly record struct Sighting(
        Renderer Renderer, Transform Transform, int FirstBone, float Distance, bool IsSeen, bool IsInSun, bool HasHole, float Opacity);

    private static void Collect()
    {
        Instances.Begin();
        transparent.Clear();
        faded.Clear();
        flows.Clear();
        // The first instance is for the merged scenery.
        Instances.Add(Instance.At(Matrix4x4.Identity, Material.Default, null, 0, frame.OutlineScale));
        var renderers = Renderer.Active;
        // Objects that are hidden by walls must also be removed from the merged scenery, so the loop includes those at rest. It runs
        // backward, because objects that come to rest move to the end.
        for (int i = frame.IsWorld && frame.Terrain?.IsHidden is not null ? renderers.Count - 1 : Renderer.Awake - 1; i >= 0; i--)
            Collect(renderers[i]);
        CollectParticles();
        transparent.Sort(static (a, b) => b.Distance.CompareTo(a.Distance));
        faded.Sort(static (a, b) => b.Distance.CompareTo(a.Distance));
        Instances.Upload();
    }

    private static void Collect(Renderer renderer)
    {
        var layer = renderer.Object.Layer;
        HasThingsInFront |= layer == Layer.RenderFront0;
        bool isShown = frame.Shows(layer);
        if (!isShown && !frame.IsWorld)
            return;
        var bounds = renderer.Bounds;
        bool isSeen = isShown && frame.Frustum.Touches(bounds);
        if (isSeen && frame.IsWorld && frame.Terrain?.IsHidden is { } isHidden && IsLeftOut(renderer, isHidden))
            return;
        var rigid = renderer as MeshRenderer;
        var fade = rigid is not null && frame.IsWorld ? fading.Of(rigid) : null;
        if (rigid is not null && frame.IsWorld && fade is null && Scenery.Holds(rigid))
            return;
        bool isInSun = isShown && renderer.CastsShadow && IsInSun(bounds);
        if (!isSeen && !isInSun)
            return;
        var sighting = new Sighting(
            renderer, renderer.Transform, 0, Vector3.DistanceSquared(bounds.Center, frame.Eye), isSeen, isInSun,
            HasHole: frame.IsWorld && fade is not { HasHole: false } && (renderer.MakesWay || bounds.Size.Y > GiantHeight),
            (fade?.Opacity ?? 1) * (rigid is not null && frame.IsWorld ? StepsBack.OpacityOf(rigid, bounds.Extents.Length()) : 1));
        if (rigid?.Mesh is { } mesh)
            Add(sighting, mesh, 0);
        else if (renderer is SkinnedRenderer { Skeleton: { } skeleton, Surfaces: { Count: > 0 } surfaces } skinned)
        {
            sighting = sighting with
            {
                Transform = skeleton.Transform,
                FirstBone = Instances.AddBones(skinned, skeleton),
                HasHole = frame.IsWorld && (renderer.MakesWay || skeleton.Model!.Bounds.Size.Y > GiantHeight && !BelongsToHero(skeleton.Transform)),
            };
            for (int s = 0; s < surfaces.Count; s++)
                Add(sighting, surfaces[s].Mesh, surfaces[s].Slot);
        }
    }

    private static bool IsInSun(in Bounds bounds) => frame.SunFrustum is { } sun && sun.Touches(bounds);

    /// <summary>Returns whether an object belongs to the hero, including his weapon and his mount. They never get a hole.</summary>
    private static bool BelongsToHero(Transform part) => frame.Surroundings.HeroBody is { } body && part.IsChildOf(body);

    private static bool IsLeftOut(Renderer renderer, Func<Vector3, bool> isHidden)
    {
        if (renderer.Material.Surface != Surface.Thing || !isHidden((renderer as SkinnedRenderer)?.Skeleton?.Transform.Position ?? renderer.Transform.Position))
            return false;
        if (renderer is MeshRenderer rigid)
            Scenery.CutOut(rigid);
        return true;
    }

    /// <summary>Adds the particles that are 3D models. All others are drawn by <see cref="EffectPainter"/>.</summary>
    private static void CollectParticles()
    {
        foreach (var system in ParticleSystem.Active)
        {
            if (system.Count == 0 || system.Mesh is not { Count: > 0 } mesh || !frame.Shows(system.Object.Layer))
                continue;
            var gpu = GpuMesh.Of(mesh);
            var transform = system.Transform;
            for (int i = 0; i < system.Count; i++)
            {
                ref readonly var p = ref system.Particles[i];
                float progress = p.Age / p.Life, size = p.Size * (system.SizeOverLife?[progress] ?? 1);
                if (size <= 0.001f)
                    continue;
                var rotation = system.Aims ? Rotations.Look(p.Axis) : Quaternion.CreateFromAxisAngle(p.Turn == 0 ? Vector3.UnitY : p.Axis.Unit(), p.Turn);
                var matrix = Matrix4x4.CreateScale(size) * Matrix4x4.CreateFromQuaternion(rotation) * Matrix4x4.CreateTranslation(p.Position);
                if (system.IsLocal)
                    matrix *= transform.WorldMatrix;
                var bounds = new Bounds(matrix.Translation, new(size * 2));
                var color = system.ColorOverLife is { } colors ? p.Color * colors[progress] : p.Color;
                var item = Instance.At(matrix, particleMaterial, null, 0, frame.OutlineScale);
                item.Base *= new Vector4(color.R, color.G, color.B, 1);
                if (frame.Frustum.Touches(bounds))
                    Instances.Add(DrawGroup.Camera, gpu, item);
                if (IsInSun(bounds))
                    Instances.Add(DrawGroup.Sun, gpu, item);
            }
        }
    }

    /// <summary>Adds a mesh of an object to the groups or lists from which it is drawn.</summary>
    /// <param name="slot">Index of the mesh's material.</param>
    private static void Add(in Sighting sighting, Mesh mesh, int slot)
    {
        if (mesh.Count == 0)
            return;
        var renderer = sighting.Renderer;
        var material = renderer.GetMaterial(slot);
        var item = Instance.At(sighting.Transform.WorldMatrix, material, renderer, sighting.FirstBone, frame.OutlineScale);
        var gpu = GpuMesh.Of(mesh);
        if (material.Surface != Surface.Thing && frame.IsWorld)
        {
            if (sighting.IsSeen && material.Surface == Surface.Ground)
                Instances.Add(DrawGroup.Ground, gpu, item, land: material.Land);
            else if (sighting.IsSeen)
                flows.Add((gpu, Instances.Add(item), IsHeroAboveOrBelow(renderer)));
            if (sighting.IsInSun && material.Surface == Surface.Ground)
                Instances.Add(DrawGroup.Sun, gpu, item);
            return;
        }
        if (material.Blend != Blend.Opaque || item.Base.W < 0.995f)
        {
            if (sighting.IsSeen)
                transparent.Add((sighting.Distance, gpu, material.Blend == Blend.Additive ? Blend.Additive : Blend.Alpha, Instances.Add(item)));
            return;
        }
        if (sighting.IsSeen && sighting.Opacity < 1)
            faded.Add((sighting.Distance, gpu, Instances.Add(item with { Base = item.Base with { W = sighting.Opacity } }), sighting.HasHole));
        else if (sighting.IsSeen)
        {
            Instances.Add(DrawGroup.Camera, gpu, item, sighting.HasHole);
            if (renderer.Mark is { A: > 0 } mark && item.Ink.W > 0)
            {
                var line = new Vector4(mark.R, mark.G, mark.B, item.Ink.W + MarkWidth * mark.A * frame.OutlineScale);
                Instances.Add(DrawGroup.Marks, gpu, item with { Ink = line, Edge = item.Edge with { W = -1 } }, sighting.HasHole);
            }
        }
        if (sighting.IsSeen && CameraRig.HeroAhead > 0 && frame.IsWorld && CameraRig.Fighter.OrNull() is { } fighter && sighting.Transform.IsChildOf(fighter))
            AddHero(gpu, item with { Edge = item.Edge with { W = CrowdDepth * CameraRig.HeroAhead } });
        if (sighting.IsInSun)
            Instances.Add(DrawGroup.Sun, gpu, item, sighting.HasHole);
    }

    private static void AddHero(GpuMesh mesh, in Instance item)
    {
        Instances.Add(DrawGroup.Hero, mesh, item);
        if (CameraRig.HeroMarked > 0 && item.Ink.X >= 0)
            foreach (var (group, color, width) in heroRims)
                Instances.Add(group, mesh, item with { Ink = new(color, item.Ink.W * float.Lerp(1, width, CameraRig.HeroMarked)) });
    }

    private static bool IsHeroAboveOrBelow(Renderer water)
    {
        if (CameraRig.Fighter.OrNull()?.Position is not { } feet)
            return false;
        var bounds = water.Bounds;
        var offset = Vector3.Abs(feet - bounds.Center);
        return offset.X < bounds.Extents.X && offset.Z < bounds.Extents.Z;
    }

    /// <summary>Returns the height of the highest visible water, or <see cref="NoWater"/>.</summary>
    /// <param name="isAtHero">Whether to ignore water that isn't above or below the hero.</param>
    private static float WaterHeight(bool isAtHero = false)
    {
        float highest = NoWater;
        foreach (var flow in flows)
            if (flow.IsAtHero || !isAtHero)
                highest = MathF.Max(highest, Instances.At(flow.Index).Y.W);
        return highest;
    }
}
