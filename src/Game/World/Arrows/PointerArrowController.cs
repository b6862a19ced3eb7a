using System.Numerics;

namespace Game;

/// <summary>An arrow that shows the direction and distance to a target.</summary>
public class PointerArrowController : Component
{
    public Material mainArrowMaterial = null!;
    public Material sideArrowMaterial = null!;
    public Material worldArrowMaterial = null!;
    public WorldLabel textComp = null!;
    public MeshRenderer arrowRenderer = null!;
    public Transform arrowTransform = null!;

    /// <summary>Ring on the ground around the target.</summary>
    public Transform ring = null!;

    /// <summary>Height at which the arrow hovers next to the hero. Lower arrows would be covered by actors.</summary>
    private const float HoverHeight = 1.4f;

    private float currentHeight;

    /// <summary>Distance between the arrow and its text. On the screen, the text is above the arrow, or below it if the arrow points at the camera.</summary>
    private const float TextDistance = 1.3f;

    /// <summary>Active arrows, oldest first.</summary>
    private static readonly List<PointerArrowController> activeArrows = [];

    private Vector3 meshSize;
    private int shownTenths = -1;

    /// <summary>How far the text has moved to make room for the text of another arrow.</summary>
    private float textOffset;

    /// <summary>Whether something else overlaps the text, such as a name, a speech bubble, or the ring that is shown while the hero gathers.</summary>
    private bool isTextCovered;

    protected override void Created() => meshSize = arrowRenderer.Transform.LocalScale;

    protected override List<PointerArrowController> ActiveList => activeArrows;

    /// <summary>Creates an arrow without a parent, or returns null if its template is missing.</summary>
    internal static PointerArrowController? Make(Vector3 position)
    {
        if (ST.ContentManager.InstantiatePrefabNonAsync("PointerArrow", position) is not { } created)
            return null;
        created.Transform.SetParent(null);
        return created.Get<PointerArrowController>();
    }

    /// <param name="size">Factor for the size of the template.</param>
    internal void SetLook(Material material, float size)
    {
        arrowRenderer.Material = material;
        arrowRenderer.Transform.LocalScale = meshSize * size;
    }

    internal void FadeText(float alpha, float share)
    {
        float next = textComp.Alpha + ((isTextCovered ? 0 : alpha) - textComp.Alpha) * share;
        if (next != textComp.Alpha)
            textComp.Alpha = next;
    }

    /// <summary>
    /// Moves the arrow toward its place next to the hero, by a fraction (0 to 1) of the distance, and points it along the start of the path to the target.
    /// </summary>
    internal void HoverBeside(Vector3 hero, Vector3 target, float maxDistance, float share)
    {
        const float maxLag = 20;
        if (Vector3.Distance(Transform.Position, hero) > maxLag)
            Transform.Position = hero;
        var ways = ST.GameplayManager.OrNull()?.ActiveMode is { } mode ? mode.Ways : ST.MapManager.OrNull()?.GetActiveMapData().OrNull()?.ways;
        var direction = (ways?.Toward(hero, target) ?? target) - hero;
        // Use the distance to the target, not to the next corner of the path. A corner can be right in front of the hero, where the arrow would cover him.
        Transform.Position = Vector3.Lerp(
            Transform.Position, hero + direction.Unit() * MathF.Min(maxDistance, Vector3.Distance(hero, target)) + Vector3.UnitY, share);
        // Turn smoothly, because the path can bend around a small obstacle for a moment. But don't turn more slowly than this: players who react late would
        // run in circles in narrow places.
        Transform.Rotation = Quaternion.Slerp(Transform.Rotation, RotationFor(direction), share);
        Raise(HoverHeight, share);
        if (GameCamera.World.OrNull() is { } camera)
            PlaceText(camera, PointsAtCamera(direction, camera) ? -camera.Transform.Up : camera.Transform.Up, share);
    }

    /// <summary>Moves the text past the texts of older arrows, and checks whether other texts cover it.</summary>
    /// <param name="away">Direction from the arrow to its text.</param>
    private void PlaceText(GameCamera camera, Vector3 away, float share)
    {
        const float textSpacing = 0.15f;
        var position = arrowRenderer.Transform.Position + away * TextDistance;
        var half = textComp.HalfSize;
        float offset = 0;
        for (int i = 0; i < activeArrows.Count && activeArrows[i] != this; i++)
            if (activeArrows[i].textComp is { Alpha: > 0.1f } other && Touches(other.Transform.Position, other.HalfSize, offset))
                offset = Vector3.Dot(other.Transform.Position - position, away) + half.Y + other.HalfSize.Y + textSpacing;
        textOffset += (offset - textOffset) * share;
        textComp.Transform.Position = position + away * textOffset;
        // While the hero freezes, nothing may cover the bar that warns him.
        isTextCovered = ST.Hero?.Swimming.coldWaterTriggered == true || textComp.LiesOnAnother(camera)
            || ST.FloatingTextManager.OrNull()?.LastMessage is { } notice && Touches(notice.Transform.Position, notice.HalfSize, textOffset)
            || ST.UIManager.OrNull()?.activeRadialProgress.OrNull() is { } ring && Touches(ring.Transform.Position, ring.HalfSize, textOffset);

        bool Touches(Vector3 other, Vector2 otherHalf, float distance)
        {
            var difference = other - position - away * distance;
            return MathF.Abs(Vector3.Dot(difference, camera.Transform.Right)) < half.X + otherHalf.X
                && MathF.Abs(Vector3.Dot(difference, away)) < half.Y + otherHalf.Y;
        }
    }

    /// <summary>Returns whether the arrow points at the camera. The hero is then behind the arrow, where the text would otherwise be.</summary>
    private static bool PointsAtCamera(Vector3 direction, GameCamera camera) => Vector3.Dot(direction.Unit(), camera.Transform.Up) < -0.25f;

    /// <summary>Rotation of an arrow that points down at its target, with its broad side to the camera.</summary>
    internal static Quaternion Down => Rotations.Look(-Vector3.UnitY, -(GameCamera.World.OrNull()?.Transform.Forward ?? Vector3.UnitZ));

    /// <summary>Moves the arrow toward a height above its position, by a fraction (0 to 1) of the difference.</summary>
    internal void Raise(float height, float share)
    {
        currentHeight += (height - currentHeight) * share;
        arrowRenderer.Transform.Position = Transform.Position + Vector3.UnitY * currentHeight;
    }

    /// <summary>
    /// Returns the rotation for a direction. The arrow leans toward the camera. If it lay flat on the ground, it couldn't be recognized when it points away
    /// from the camera.
    /// </summary>
    private static Quaternion RotationFor(Vector3 direction)
    {
        const float leanToCamera = 1.1f;
        if (GameCamera.World.OrNull() is not { } camera || direction == Vector3.Zero)
            return Rotations.Look(direction);
        var up = (Vector3.UnitY - camera.Transform.Forward * leanToCamera).Unit();
        return Rotations.Look(direction - up * Vector3.Dot(direction, up), up);
    }

    /// <param name="position">Position on the ground, or null to hide the ring.</param>
    internal void Encircle(Vector3? position)
    {
        ring.Object.Active = position is not null;
        if (position is not { } ground)
            return;
        ring.SetPose(ground, Quaternion.Identity);
        ring.LocalScale = new(1 / MathF.Max(Transform.LocalScale.X, 0.01f));
    }

    internal void ShowDistance(float distance, string textAbove = "")
    {
        int tenths = (int)MathF.Round(distance * 10);
        if (tenths == shownTenths)
            return;
        shownTenths = tenths;
        // Use the full word. Next to damage numbers, "m" would be read as "million".
        string text = ST.Text("x_metres", (tenths / 10f).ToString("0.0", TextCulture.Current));
        textComp.Text = textAbove.Length > 0 ? textAbove + "\n" + text : text;
    }
}
