using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

// Buildings and other large things that cover the hero fade as a whole, and those beside him stay whole: through a hole one would look into them.
public static unsafe partial class WorldRenderer
{
    /// <summary>Opacity of what has faded.</summary>
    private const float FadedShare = 0.32f;

    /// <summary>Seconds to fade, before the hero is quite behind the thing, and to come back.</summary>
    private const float FadeSeconds = 0.15f, ReturnSeconds = 0.3f;

    /// <summary>Seconds for which a thing stays faded after he has come out from behind it: along a wall nothing flickers.</summary>
    private const double Lingering = 0.4;

    /// <summary>Seconds without him near it after which a thing counts as scenery again.</summary>
    private const double Patience = 6;

    /// <summary>Seconds between two looks: nobody runs so far meanwhile that it would show.</summary>
    private const double BetweenLooks = 0.06;

    /// <summary>So far around the line to the hero things close to the eye fill the picture.</summary>
    private const float NearEye = 4;

    private static readonly Dictionary<MeshRenderer, Fade> fades = [];
    private static readonly List<(float Distance, GpuMesh Mesh, int Place, bool Opens)> faded = [];
    private static readonly List<MeshRenderer> found = [];
    private static double lastLook;

    /// <summary>Of one thing with all that belongs to it.</summary>
    private sealed class Fade(MeshRenderer thing)
    {
        public readonly MeshRenderer Thing = thing;
        public float Share = 1;
        public double LastNear = Time.RealNow, LastInTheWay = double.NegativeInfinity, LastUnderfoot = double.NegativeInfinity;

        /// <summary>What he stands on does not fade: like small things it opens around him.</summary>
        public bool Opens => Time.RealNow - LastUnderfoot < Lingering;
    }

    private static bool IsLarge(in Bounds bounds) => bounds.Size is { Y: > 4.9f } size && (size.X + size.Z > 10 || size.Y > 8.5f);

    /// <summary>Looks for what has come near the line from the eye to the hero, and lets it fade or come back.</summary>
    private static void FadeWhatHides()
    {
        // A new game begins at 0 again.
        bool looksNow = Math.Abs(Time.RealNow - lastLook) > BetweenLooks;
        if (looksNow)
            lastLook = Time.RealNow;
        if (looksNow && hero is not null)
        {
            for (int i = 0; i < Renderer.Awake; i++)
                if (Renderer.Active[i] is MeshRenderer thing && !fades.ContainsKey(thing) && IsNear(thing))
                    found.Add(thing);
            foreach (var cell in scenery.Cells)
                if (cell.CastsShadow && HidesHero(cell.Bounds, NearEye))
                    foreach (var thing in cell.Members)
                        if (IsNear(thing))
                            found.Add(thing);
            found.ForEach(TakeOut);
            found.Clear();
        }
        foreach (var (thing, fade) in fades)
        {
            if (looksNow && thing.Alive() && IsNear(thing))
            {
                fade.LastNear = Time.RealNow;
                if (Covers(thing, fade.Share < 1) is not { } covers)
                    fade.LastUnderfoot = Time.RealNow;
                else if (covers)
                    fade.LastInTheWay = Time.RealNow;
            }
            if (thing == fade.Thing)
            {
                var (wanted, seconds) = Time.RealNow - fade.LastInTheWay < Lingering ? (FadedShare, FadeSeconds) : (1, ReturnSeconds);
                fade.Share = Maths.MoveTowards(fade.Share, wanted, pictureSeconds / seconds);
            }
            if (Time.RealNow - fade.LastNear > Patience || !thing.Alive())
                fades.Remove(thing);
        }
    }

    /// <summary>With its doors, sails and lamps.</summary>
    private static void TakeOut(MeshRenderer thing)
    {
        var whole = thing.Transform;
        while (whole.Parent is { } parent && parent.Get<MeshRenderer>() is not null)
            whole = parent;
        var fade = new Fade(thing);
        foreach (var part in whole.GetAllInChildren<MeshRenderer>())
            if (fades.TryAdd(part, fade))
                scenery.CutOut(part);
    }

    /// <summary>Large, and so near the line to the hero that the window would cut into it.</summary>
    private static bool IsNear(MeshRenderer thing)
    {
        var bounds = thing.Bounds;
        return IsLarge(bounds) && HidesHero(bounds, NearEye) && thing.Mesh is { Count: > 0 }
            && thing.Material is { Surface: Surface.Thing, Blend: Blend.Opaque } && !BelongsToFoe(thing.Transform);
    }

    /// <summary>Whoever fights stays seen.</summary>
    private static bool BelongsToFoe(Transform part)
    {
        for (var owner = part; owner is not null; owner = owner.Parent)
            if (owner.Object.Layer == Layer.Enemy)
                return true;
        return false;
    }

    /// <summary>
    /// Whether faces lie before the hero, or fill the picture right before the eye; null for what he stands on.
    /// Where he only brushes an edge nothing flickers: it begins with his middle or two parts of his body, and ends with the last.
    /// </summary>
    private static bool? Covers(MeshRenderer thing, bool isFaded = false)
    {
        const float chest = 0.9f, halfWidth = 0.4f, halfHeight = 0.7f, above = 0.7f, before = 0.6f, filling = 9, step = 0.6f;
        var (corners, place, feet) = (thing.Mesh!.Positions, thing.Transform.WorldMatrix, hero!.Value);
        float reach = isFaded ? NearEye * 1.25f : NearEye;
        Vector3 middle = feet + new Vector3(0, chest, 0), way = middle - eye, side = right * halfWidth, head = new(0, halfHeight, 0);
        float far = way.Length(), upToHim = 1 - before / far;
        ReadOnlySpan<Vector3> body = [way, way - side - head, way + side - head, way - side + head, way + side + head];
        way /= far;
        // On a root or a doorstep he still stands on the land. Without a terrain its height is the asked one.
        bool isOnLand = Terrain.HeightAt(feet - new Vector3(0, step, 0)) > feet.Y - step, fills = false;
        int covered = 0;
        for (int i = 0; i < corners.Length; i += 3)
        {
            Vector3 a = Vector3.Transform(corners[i], place), b = Vector3.Transform(corners[i + 1], place), c = Vector3.Transform(corners[i + 2], place);
            if (!isOnLand && Meets(middle, -Vector3.UnitY, a, b, c) is > 0 and < chest + step)
                return null;
            fills = fills || FillsPicture(a) || FillsPicture((a + b + c) / 3);
            for (int part = 0; part < body.Length && !fills; part++)
                if (Meets(eye, body[part], a, b, c) is > 0 and var share && share < upToHim)
                    covered |= 1 << part;
        }
        return fills || (covered & 1) != 0 || BitOperations.PopCount((uint)covered) > (isFaded ? 0 : 1);

        bool FillsPicture(Vector3 at)
        {
            float ahead = Vector3.Dot(at - eye, way);
            return ahead > 0 && ahead < MathF.Min(filling, far - before) && at.Y > feet.Y + above
                && (at - eye - way * ahead).LengthSquared() < reach * reach;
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

    /// <summary>A fire fades with the thing it burns on, and more: its flames lie over one another.</summary>
    internal static float ShareLeftOf(Component effect)
    {
        if (faded.Count > 0)
            for (var owner = effect.Transform; owner is not null; owner = owner.Parent)
                if (owner.Get<MeshRenderer>() is { } thing && fades.TryGetValue(thing, out var fade))
                    return fade.Share * fade.Share;
        return 1;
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
        foreach (var (_, mesh, place, opens) in faded)
        {
            // In this order: a change of blending lets go of the shader.
            UseBlend(SourceAlpha, OneMinusSourceAlpha);
            Rlgl.EnableDepthMask();
            Rlgl.ColorMask(false, false, false, false);
            DrawParts(mesh, place, opens);
            Rlgl.DisableDepthMask();
            Rlgl.ColorMask(true, true, true, true);
            DrawParts(mesh, place, opens);
        }

        static void DrawParts(GpuMesh mesh, int place, bool opens)
        {
            lit.For(MeshPart.Solid, opens).Use();
            Draw(mesh, place, 1, MeshPart.Solid);
            if (!mesh.HasLeaves)
                return;
            lit.For(MeshPart.Leaves, opens).Use();
            Draw(mesh, place, 1, MeshPart.Leaves);
        }
    }
}
