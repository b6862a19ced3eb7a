using System.Numerics;

namespace Game;

/// <summary>An arrow that shows the way and the distance.</summary>
public partial class PointerArrowController : Component
{
    public Material mainArrowMaterial = null!;
    public Material sideArrowMaterial = null!;
    public Material worldArrowMaterial = null!;
    public WorldLabel textComp = null!;
    public MeshRenderer arrowRenderer = null!;
    public Transform arrowTransform = null!;

    /// <summary>Lies around what the arrow points down at.</summary>
    public Transform ring = null!;

    /// <summary>So much above its place it is seen beside the hero: nobody hides it.</summary>
    private const float AboveHeads = 1.4f;

    private float raised;

    /// <summary>In the picture; below it where the arrow points at the eye.</summary>
    private const float TextAbove = 1.3f;

    /// <summary>Those in the world, in the order in which they came.</summary>
    private static readonly List<PointerArrowController> shown = [];

    private Vector3 meshSize;
    private int shownTenths = -1;

    /// <summary>So far its text has made room for another arrow's.</summary>
    private float aside;

    /// <summary>Somebody's name or words are just where the text is.</summary>
    private bool isTalkedOver;

    protected override void Created() => meshSize = arrowRenderer.Transform.LocalScale;

    protected override void Activated() => shown.Add(this);

    protected override void Deactivated() => shown.Remove(this);

    /// <summary>A new one, below nothing of the scene.</summary>
    internal static PointerArrowController? Make(Vector3 place)
    {
        if (ST.ContentManager.InstantiatePrefabNonAsync("PointerArrow", place) is not { } made)
            return null;
        made.Transform.SetParent(null);
        return made.Get<PointerArrowController>();
    }

    /// <param name="size">Of the size that the template has.</param>
    internal void Dress(Material material, float size)
    {
        arrowRenderer.Material = material;
        arrowRenderer.Transform.LocalScale = meshSize * size;
    }

    internal void FadeText(float alpha, float share)
    {
        float next = textComp.Alpha + ((isTalkedOver ? 0 : alpha) - textComp.Alpha) * share;
        if (next != textComp.Alpha)
            textComp.Alpha = next;
    }

    /// <summary>Takes a share of the way to its place beside the hero, and shows where he has to go to come to the target.</summary>
    internal void HoverBeside(Vector3 hero, Vector3 target, float ahead, float share)
    {
        const float leftBehind = 20;
        if (Vector3.Distance(Transform.Position, hero) > leftBehind)
            Transform.Position = hero;
        var ways = ST.GameplayManager.OrNull()?.ActiveMode is { } mode ? mode.Ways : ST.MapManager.OrNull()?.GetActiveMapData().OrNull()?.ways;
        var way = (ways?.Toward(hero, target) ?? target) - hero;
        // A corner on the way may lie before his feet: the arrow would cover him there.
        Transform.Position = Vector3.Lerp(
            Transform.Position, hero + way.Unit() * MathF.Min(ahead, Vector3.Distance(hero, target)) + Vector3.UnitY, share);
        Transform.Rotation = Shown(way);
        Raise(AboveHeads, share);
        if (GameCamera.World.OrNull() is { } camera)
            PlaceText(camera, PointsAtEye(way, camera) ? -camera.Transform.Up : camera.Transform.Up, share);
    }

    /// <summary>Beyond the text of an earlier arrow that points the same way, and gone where names and words are.</summary>
    /// <param name="away">From the arrow.</param>
    private void PlaceText(GameCamera camera, Vector3 away, float share)
    {
        const float between = 0.15f;
        var place = arrowRenderer.Transform.Position + away * TextAbove;
        var half = textComp.HalfSize;
        float room = 0;
        for (int i = 0; i < shown.Count && shown[i] != this; i++)
            if (shown[i].textComp is { Alpha: > 0.1f } other && Touches(other.Transform.Position, other.HalfSize, room))
                room = Vector3.Dot(other.Transform.Position - place, away) + half.Y + other.HalfSize.Y + between;
        aside += (room - aside) * share;
        textComp.Transform.Position = place + away * aside;
        isTalkedOver = textComp.LiesOnAnother(camera)
            || ST.FloatingTextManager.OrNull()?.Notice is { } notice && Touches(notice.Transform.Position, notice.HalfSize, aside);

        bool Touches(Vector3 other, Vector2 otherHalf, float beyond)
        {
            var apart = other - place - away * beyond;
            return MathF.Abs(Vector3.Dot(apart, camera.Transform.Right)) < half.X + otherHalf.X
                && MathF.Abs(Vector3.Dot(apart, away)) < half.Y + otherHalf.Y;
        }
    }

    /// <summary>Then the hero stands behind the arrow, just where the text would be.</summary>
    private static bool PointsAtEye(Vector3 way, GameCamera camera) => Vector3.Dot(way.Unit(), camera.Transform.Up) < -0.25f;

    /// <summary>Over its target, its broad side to the eye.</summary>
    internal static Quaternion Down => Rotations.Look(-Vector3.UnitY, -(GameCamera.World.OrNull()?.Transform.Forward ?? Vector3.UnitZ));

    /// <summary>To so much above its place.</summary>
    internal void Raise(float height, float share)
    {
        raised += (height - raised) * share;
        arrowRenderer.Transform.Position = Transform.Position + Vector3.UnitY * raised;
    }

    /// <summary>
    /// Flat on the ground an arrow that points away from the eye is no arrow any more: it lies on a plane that leans towards the eye.
    /// </summary>
    private static Quaternion Shown(Vector3 way)
    {
        const float lean = 1.1f;
        if (GameCamera.World.OrNull() is not { } camera || way == Vector3.Zero)
            return Rotations.Look(way);
        var up = (Vector3.UnitY - camera.Transform.Forward * lean).Unit();
        return Rotations.Look(way - up * Vector3.Dot(way, up), up);
    }

    /// <param name="place">On the ground; none hides the ring.</param>
    internal void Encircle(Vector3? place)
    {
        ring.Object.Active = place is not null;
        if (place is not { } ground)
            return;
        ring.SetPose(ground, Quaternion.Identity);
        ring.LocalScale = new(1 / MathF.Max(Transform.LocalScale.X, 0.01f));
    }

    internal void ShowDistance(float distance, string above = "")
    {
        int tenths = (int)MathF.Round(distance * 10);
        if (tenths == shownTenths)
            return;
        shownTenths = tenths;
        // In full: beside the numbers of a fight an "m" would be millions.
        string text = ST.Text("x_metres", (tenths / 10f).ToString("0.0", TextCulture.Current));
        textComp.Text = above.Length > 0 ? above + "\n" + text : text;
    }
}
