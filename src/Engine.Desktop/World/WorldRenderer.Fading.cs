using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

// Buildings and other large things between the eye and the hero fade as a whole: through a hole one would look into them.
public static unsafe partial class WorldRenderer
{
    /// <summary>What is left of them.</summary>
    private const float FadedShare = 0.32f;

    private const float FadeSeconds = 0.3f;

    /// <summary>Seconds for which they stay faded: along a wall nothing flickers.</summary>
    private const double Lingering = 0.4;

    /// <summary>Seconds after which they count as scenery again.</summary>
    private const double Patience = 6;

    /// <summary>Seconds in which nobody runs so far that it would show.</summary>
    private const double BetweenLooks = 0.06;

    /// <summary>So far around the line to the hero things close to the eye fill the picture.</summary>
    private const float NearEye = 4;

    private static readonly Dictionary<MeshRenderer, Fade> fades = [];
    private static readonly List<(float Distance, GpuMesh Mesh, int Place)> faded = [];
    private static readonly List<MeshRenderer> found = [];
    private static double lastLook;

    /// <summary>Of one thing with all that belongs to it.</summary>
    private sealed class Fade(MeshRenderer thing)
    {
        public readonly MeshRenderer Thing = thing;
        public float Share = 1;
        public double LastInTheWay = Time.RealNow;
    }

    private static bool IsLarge(in Bounds bounds) => bounds.Size is { Y: > 4.9f } size && (size.X + size.Z > 10 || size.Y > 8.5f);

    /// <summary>Looks for what has come between the eye and the hero, and lets it fade or come back.</summary>
    private static void FadeWhatHides()
    {
        // A new game begins at 0 again.
        bool looksNow = Math.Abs(Time.RealNow - lastLook) > BetweenLooks;
        if (looksNow)
            lastLook = Time.RealNow;
        if (looksNow && hero is not null)
        {
            for (int i = 0; i < Renderer.Awake; i++)
                if (Renderer.Active[i] is MeshRenderer thing && !fades.ContainsKey(thing) && IsInTheWay(thing))
                    found.Add(thing);
            foreach (var cell in scenery.Cells)
                if (cell.CastsShadow && HidesHero(cell.Bounds, NearEye))
                    foreach (var thing in cell.Members)
                        if (IsInTheWay(thing))
                            found.Add(thing);
            found.ForEach(BeginToFade);
            found.Clear();
        }
        foreach (var (thing, fade) in fades)
        {
            if (thing == fade.Thing && looksNow && thing.Alive() && IsInTheWay(thing, 1.25f))
                fade.LastInTheWay = Time.RealNow;
            double since = Time.RealNow - fade.LastInTheWay;
            if (thing == fade.Thing)
                fade.Share = Maths.MoveTowards(fade.Share, since < Lingering ? FadedShare : 1, Time.RealStep / FadeSeconds);
            if (since > Patience || !thing.Alive())
                fades.Remove(thing);
        }
    }

    /// <summary>With its doors, sails and lamps.</summary>
    private static void BeginToFade(MeshRenderer thing)
    {
        var whole = thing.Transform;
        while (whole.Parent is { } parent && parent.Get<MeshRenderer>() is not null)
            whole = parent;
        var fade = new Fade(thing);
        foreach (var part in whole.GetAllInChildren<MeshRenderer>())
            if (fades.TryAdd(part, fade))
                scenery.CutOut(part);
    }

    /// <param name="room">How much wider than usual the view must be.</param>
    private static bool IsInTheWay(MeshRenderer thing, float room = 1)
    {
        var bounds = thing.Bounds;
        return IsLarge(bounds) && HidesHero(bounds, NearEye) && hero is { } feet && thing.Mesh is { Count: > 0 } mesh
            && thing.Material is { Surface: Surface.Thing, Blend: Blend.Opaque } && !BelongsToFoe(thing.Transform)
            && Covers(mesh.Positions, thing.Transform.WorldMatrix, feet, room);
    }

    /// <summary>Whoever fights stays seen.</summary>
    private static bool BelongsToFoe(Transform part)
    {
        for (var owner = part; owner is not null; owner = owner.Parent)
            if (owner.Object.Layer == Layer.Enemy)
                return true;
        return false;
    }

    /// <summary>Whether faces lie before the hero or close around him; what he stands on never does.</summary>
    private static bool Covers(Vector3[] corners, in Matrix4x4 place, Vector3 feet, float room)
    {
        const float chest = 0.9f, above = 0.7f, before = 0.6f, filling = 9, step = 0.6f;
        // In a fight one has to see his foes, too.
        float around = (1 + CameraRig.HeroAhead) * OpenWidth * room;
        Vector3 middle = feet + new Vector3(0, chest, 0), way = middle - eye;
        float far = way.Length();
        way /= far;
        bool covers = false;
        for (int i = 0; i < corners.Length; i += 3)
        {
            Vector3 a = Vector3.Transform(corners[i], place), b = Vector3.Transform(corners[i + 1], place), c = Vector3.Transform(corners[i + 2], place);
            if (Meets(middle, -Vector3.UnitY, a, b, c) is > 0 and < chest + step)
                return false;
            covers = covers || IsBefore(a) || IsBefore((a + b + c) / 3) || Meets(eye, way, a, b, c) is > 0 and var ahead && ahead < far - before;
        }
        return covers;

        bool IsBefore(Vector3 at)
        {
            float ahead = Vector3.Dot(at - eye, way);
            float reach = ahead < filling ? NearEye * room : around;
            return ahead > 0 && ahead < far - before && at.Y > feet.Y + above && (at - eye - way * ahead).LengthSquared() < reach * reach;
        }
    }

    /// <summary>How far along a ray a triangle is met; negative for never.</summary>
    private static float Meets(Vector3 from, Vector3 way, Vector3 a, Vector3 b, Vector3 c)
    {
        Vector3 toB = b - a, toC = c - a, across = Vector3.Cross(way, toC), start = from - a;
        float area = Vector3.Dot(toB, across);
        if (MathF.Abs(area) < 1e-7f)
            return -1;
        var turned = Vector3.Cross(start, toB);
        float u = Vector3.Dot(start, across) / area, v = Vector3.Dot(way, turned) / area;
        return u >= 0 && v >= 0 && u + v <= 1 ? Vector3.Dot(toC, turned) / area : -1;
    }

    /// <summary>Each in one piece: first only its depth, then whatever of it lies in front. Last of all, for they hide nothing.</summary>
    private static void DrawFaded()
    {
        if (faded.Count == 0)
            return;
        faded.Sort(static (a, b) => b.Distance.CompareTo(a.Distance));
        Rlgl.EnableBackfaceCulling();
        Rlgl.SetCullFace(0);
        Rlgl.EnableColorBlend();
        foreach (var program in lit.All)
        {
            program.Use();
            program.Set("opaque", 0f);
        }
        foreach (var (_, mesh, place) in faded)
        {
            // In this order: a change of blending lets go of the shader.
            UseBlend(SourceAlpha, OneMinusSourceAlpha);
            Rlgl.EnableDepthMask();
            Rlgl.ColorMask(false, false, false, false);
            DrawParts(mesh, place);
            Rlgl.DisableDepthMask();
            Rlgl.ColorMask(true, true, true, true);
            DrawParts(mesh, place);
        }

        static void DrawParts(GpuMesh mesh, int place)
        {
            lit.Things.Use();
            Draw(mesh, place, 1, MeshPart.Solid);
            if (!mesh.HasLeaves)
                return;
            lit.Leaves.Use();
            Draw(mesh, place, 1, MeshPart.Leaves);
        }
    }
}
