using System.Numerics;

namespace Engine.Desktop;

/// <summary>
/// Finds buildings and other large objects that cover the hero, and makes them fade as a whole. They stay solid if he is next to them. A
/// hole, as in smaller objects, would show the inside of a building.
/// </summary>
internal sealed class FadingObjects(StaticScenery scenery)
{
    /// <summary>Opacity of a faded object. Its parts right in front of the camera are invisible.</summary>
    public const float FadedOpacity = 0.2f;

    /// <summary>Seconds for a change of opacity from 1 to 0 while an object fades, and from 0 to 1 while it becomes solid again.</summary>
    private const float FadeSeconds = 0.15f, ReturnSeconds = 0.3f;

    /// <summary>
    /// How many seconds an object stays faded after it has stopped covering the hero. Otherwise it would flicker when he walks along a wall.
    /// </summary>
    private const double FadedSeconds = 0.4;

    /// <summary>Seconds without the hero nearby after which an object is treated as scenery again.</summary>
    private const double SecondsUntilScenery = 6;

    /// <summary>Seconds between two checks. The hero can't run far during this time.</summary>
    private const double CheckInterval = 0.06;

    /// <summary>Distance from the line between the camera and the hero within which objects close to the camera fill the screen.</summary>
    private const float NearEye = 4;

    /// <summary>All parts of the large objects near the hero.</summary>
    private readonly Dictionary<MeshRenderer, Fade> fades = [];

    private readonly List<MeshRenderer> found = [];
    private double lastCheck;
    private bool areAnyFaded;

    /// <summary>State of a large object, shared by all of its parts.</summary>
    public sealed class Fade(MeshRenderer thing)
    {
        internal readonly MeshRenderer Thing = thing;
        internal double LastNear = Time.RealNow, LastInTheWay = double.NegativeInfinity, LastUnderfoot = double.NegativeInfinity;

        public float Opacity { get; internal set; } = 1;

        /// <summary>Whether the hero stands on the object. It then doesn't fade, but gets a hole around him, as small objects do.</summary>
        public bool HasHole => Time.RealNow - LastUnderfoot < FadedSeconds;
    }

    /// <summary>Returns the state of an object, or null if it is small or far away from the hero.</summary>
    public Fade? Of(MeshRenderer thing) => fades.GetValueOrDefault(thing);

    /// <summary>Returns a factor for the opacity of an effect. A fire fades with the object it burns on, but more, because its flames overlap.</summary>
    public float OpacityOf(Component effect)
    {
        if (areAnyFaded)
            for (var owner = effect.Transform; owner is not null; owner = owner.Parent)
                if (owner.Get<MeshRenderer>() is { } thing && fades.TryGetValue(thing, out var fade))
                    return fade.Opacity * fade.Opacity;
        return 1;
    }

    /// <summary>Makes large objects that cover the hero fade, and all others become solid again. Call this once per frame of the world.</summary>
    public void Update(in Frame frame)
    {
        // The difference is negative in a new game, where the time starts at 0 again.
        if (Math.Abs(Time.RealNow - lastCheck) > CheckInterval)
        {
            lastCheck = Time.RealNow;
            FindObjects(frame);
            CheckObjects(frame);
        }
        areAnyFaded = false;
        foreach (var (part, fade) in fades)
        {
            if (part == fade.Thing)
                ChangeOpacity(fade, frame.Seconds);
            areAnyFaded |= fade.Opacity < 1;
            if (Time.RealNow - fade.LastNear > SecondsUntilScenery || !part.Alive())
                fades.Remove(part);
        }
    }

    /// <summary>Finds large objects that have come near the line from the camera to the hero.</summary>
    private void FindObjects(in Frame frame)
    {
        if (frame.Surroundings.Hero is null)
            return;
        for (int i = 0; i < Renderer.Awake; i++)
            if (Renderer.Active[i] is MeshRenderer thing && !fades.ContainsKey(thing) && IsNear(thing, frame))
                found.Add(thing);
        foreach (var cell in scenery.Cells)
            if (cell.CastsShadow && frame.MayHideHero(cell.Bounds, NearEye))
                foreach (var thing in cell.Members)
                    if (IsNear(thing, frame))
                        found.Add(thing);
        found.ForEach(Add);
        found.Clear();
    }

    /// <summary>Removes an object from the scenery, including its doors, sails and lamps, so that it can fade.</summary>
    private void Add(MeshRenderer thing)
    {
        var whole = thing.Transform;
        while (whole.Parent is { } parent && parent.Get<MeshRenderer>() is not null)
            whole = parent;
        var fade = new Fade(thing);
        foreach (var part in whole.GetAllInChildren<MeshRenderer>())
            if (fades.TryAdd(part, fade))
                scenery.CutOut(part);
    }

    /// <summary>Checks which objects cover the hero at the moment.</summary>
    private void CheckObjects(in Frame frame)
    {
        foreach (var (part, fade) in fades)
        {
            if (!part.Alive() || !IsNear(part, frame))
                continue;
            fade.LastNear = Time.RealNow;
            switch (PlaceOf(part, fade.Opacity < 1, frame))
            {
                case Place.Underfoot:
                    fade.LastUnderfoot = Time.RealNow;
                    break;
                case Place.InTheWay:
                    fade.LastInTheWay = Time.RealNow;
                    break;
            }
        }
    }

    private static void ChangeOpacity(Fade fade, float seconds)
    {
        var (targetOpacity, duration) = Time.RealNow - fade.LastInTheWay < FadedSeconds ? (FadedOpacity, FadeSeconds) : (1, ReturnSeconds);
        fade.Opacity = Maths.MoveTowards(fade.Opacity, targetOpacity, seconds / duration);
    }

    /// <summary>Returns whether an object is large and may be between the camera and the hero, or close to the line between them.</summary>
    private static bool IsNear(MeshRenderer thing, in Frame frame)
    {
        var bounds = thing.Bounds;
        return IsLarge(bounds) && frame.MayHideHero(bounds, NearEye) && thing.Mesh is { Count: > 0 }
            && thing.Material is { Surface: Surface.Thing, Blend: Blend.Opaque } && !BelongsToEnemy(thing.Transform);
    }

    private static bool IsLarge(in Bounds bounds) => bounds.Size is { Y: > 4.9f } size && (size.X + size.Z > 10 || size.Y > 8.5f);

    /// <summary>Returns whether an object belongs to an enemy. Enemies never fade.</summary>
    private static bool BelongsToEnemy(Transform part)
    {
        for (var owner = part; owner is not null; owner = owner.Parent)
            if (owner.Object.Layer == Layer.Enemy)
                return true;
        return false;
    }

    /// <summary>
    /// Returns where an object is. It is in the way if it covers the hero, or fills the screen right in front of the camera.
    /// To prevent flickering at edges, an object must cover the center or two other parts of his body at first, but only one part once it
    /// has faded.
    /// </summary>
    private static Place PlaceOf(MeshRenderer thing, bool isFaded, in Frame frame)
    {
        const float chestHeight = 0.9f, halfWidth = 0.4f, halfHeight = 0.7f, minHeight = 0.7f, heroMargin = 0.6f, maxFillDistance = 9, maxStepHeight = 0.6f;
        var (corners, matrix, feet, eye) = (thing.Mesh!.Positions, thing.Transform.WorldMatrix, frame.Surroundings.Hero!.Value, frame.Eye);
        float reach = isFaded ? NearEye * 1.25f : NearEye;
        Vector3 middle = feet + new Vector3(0, chestHeight, 0), direction = middle - eye, side = frame.Right * halfWidth, head = new(0, halfHeight, 0);
        float heroDistance = direction.Length(), maxShare = 1 - heroMargin / heroDistance;
        ReadOnlySpan<Vector3> body = [direction, direction - side - head, direction + side - head, direction - side + head, direction + side + head];
        direction /= heroDistance;
        // On a root or a doorstep, the hero still counts as standing on the terrain. Without a terrain, this is false.
        bool isOnLand = Terrain.HeightAt(feet - new Vector3(0, maxStepHeight, 0)) > feet.Y - maxStepHeight, fills = false;
        int covered = 0;
        for (int i = 0; i < corners.Length; i += 3)
        {
            Vector3 a = Vector3.Transform(corners[i], matrix), b = Vector3.Transform(corners[i + 1], matrix), c = Vector3.Transform(corners[i + 2], matrix);
            if (!isOnLand && HitDistance(middle, -Vector3.UnitY, a, b, c) is > 0 and < chestHeight + maxStepHeight)
                return Place.Underfoot;
            fills = fills || FillsPicture(a) || FillsPicture((a + b + c) / 3);
            for (int part = 0; part < body.Length && !fills; part++)
                if (HitDistance(eye, body[part], a, b, c) is > 0 and var share && share < maxShare)
                    covered |= 1 << part;
        }
        return fills || (covered & 1) != 0 || BitOperations.PopCount((uint)covered) > (isFaded ? 0 : 1) ? Place.InTheWay : Place.Elsewhere;

        bool FillsPicture(Vector3 at)
        {
            float distance = Vector3.Dot(at - eye, direction);
            return distance > 0 && distance < MathF.Min(maxFillDistance, heroDistance - heroMargin) && at.Y > feet.Y + minHeight
                && (at - eye - direction * distance).LengthSquared() < reach * reach;
        }
    }

    /// <summary>Returns how far along a ray it hits a triangle, as a share of the ray's length, or a negative value if it misses.</summary>
    private static float HitDistance(Vector3 from, Vector3 direction, Vector3 a, Vector3 b, Vector3 c)
    {
        Vector3 toB = b - a, toC = c - a, across = Vector3.Cross(direction, toC), start = from - a;
        float area = Vector3.Dot(toB, across);
        if (MathF.Abs(area) < 1e-7f)
            return -1;
        var turned = Vector3.Cross(start, toB);
        float u = Vector3.Dot(start, across) / area, v = Vector3.Dot(direction, turned) / area;
        return u >= 0 && v >= 0 && u + v <= 1 ? Vector3.Dot(toC, turned) / area : -1;
    }

    /// <summary>Where an object is, as seen from the hero.</summary>
    private enum Place
    {
        Elsewhere,
        Underfoot,
        InTheWay,
    }
}
