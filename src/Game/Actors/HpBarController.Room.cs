using System.Numerics;

namespace Game;

/// <summary>
/// In a pack only the bars that matter now are whole: of the hero's targets, of elites and bosses. The others are strokes, and all make room for each other.
/// What moves is the body below the pinned bar.
/// </summary>
public partial class HpBarController
{
    /// <summary>Seconds from whole to stroke.</summary>
    private const float Shrinking = 0.125f;

    // A stroke's share of the bar, and half the room of a whole bar at scale 1.
    private static readonly Vector2 stroke = new(0.55f, 0.5f), room = new(0.95f, 0.17f);

    /// <summary>Half the room of the fighting hero, and the height of its middle: no bar lies over him.</summary>
    private static readonly Vector2 heroRoom = new(0.6f, 1);

    private const float HeroMiddle = 1.1f;

    /// <summary>Skulls over strokes.</summary>
    private const float SmallSkull = 0.62f;

    private const int Rounds = 6;

    /// <summary>How fast a bar glides to its place.</summary>
    private const float Gliding = 14;

    private static readonly List<HpBarController> shownBars = [];
    private static int arrangedFrame;

    /// <summary>With more of them at once only those whom the hero strikes have whole bars, and none when he is dead.</summary>
    private const int MostElites = 5;

    private static bool elitesAreWhole = true;

    /// <summary>The part that moves.</summary>
    public RectTransform? body;

    /// <summary>What shrinks to a stroke.</summary>
    public RectTransform? groove;

    private QVActor? owner;
    private float whole = 1;
    private Vector2 place, shift, wanted, half;

    /// <summary>After all actors have moved; the first bar arranges all.</summary>
    protected override void LateFrame()
    {
        if (arrangedFrame == Time.Frame || GameCamera.World.OrNull()?.Transform is not { } camera)
            return;
        arrangedFrame = Time.Frame;
        int elites = 0;
        foreach (var bar in shownBars)
            elites += bar.bossIndicator.Active ? 1 : 0;
        elitesAreWhole = elites <= MostElites && ST.Hero?.isDead != true;
        foreach (var bar in shownBars)
            bar.Measure(camera);
        var hero = ST.Hero is { isDead: false, inCombat: true } fighter ? fighter : null;
        for (int round = 0; round < Rounds; round++)
        {
            bool hasMoved = hero is not null && LeaveHeroFree(hero.Transform.Position + Vector3.UnitY * HeroMiddle, camera);
            if (!Part() && !hasMoved)
                break;
        }
        float glide = 1 - MathF.Exp(-Gliding * Time.RealStep);
        foreach (var bar in shownBars)
            bar.Show(glide);
    }

    private bool IsWhole
    {
        get
        {
            if (forPlayer || bossIndicator.Active && elitesAreWhole || ownerTransform is null)
                return true;
            owner ??= ownerTransform.Object.Get<QVActor>();
            return owner is not null && ST.Hero?.targeter.OrNull()?.activeTargets.Contains(owner) == true;
        }
    }

    private void Measure(Transform camera)
    {
        whole = Maths.Clamp01(whole + (IsWhole ? 1 : -1) * Time.RealStep / Shrinking);
        var at = Transform.Position;
        place = new(Vector3.Dot(at, camera.Right), Vector3.Dot(at, camera.Up));
        half = Vector2.Lerp(room * new Vector2(stroke.X, 0.6f), room, whole) * Transform.LocalScale.X;
        wanted = default;
    }

    /// <summary>Upwards or aside, whatever is nearer.</summary>
    private static bool LeaveHeroFree(Vector3 middle, Transform camera)
    {
        var at = new Vector2(Vector3.Dot(middle, camera.Right), Vector3.Dot(middle, camera.Up));
        bool hasMoved = false;
        foreach (var bar in shownBars)
        {
            var apart = bar.place + bar.wanted - at;
            var overlap = bar.half + heroRoom - Vector2.Abs(apart);
            if (bar.forPlayer || bar.half.X == 0 || overlap.X <= 0 || overlap.Y <= 0)
                continue;
            bar.wanted += overlap.X < overlap.Y ? new Vector2(apart.X < 0 ? -overlap.X : overlap.X, 0) : new(0, apart.Y < 0 ? -overlap.Y : overlap.Y);
            hasMoved = true;
        }
        return hasMoved;
    }

    /// <summary>Each of two that cover each other gives way by half, the shorter way. False when none did.</summary>
    private static bool Part()
    {
        bool hasMoved = false;
        for (int i = 0; i < shownBars.Count; i++)
            for (int j = i + 1; j < shownBars.Count; j++)
            {
                HpBarController a = shownBars[i], b = shownBars[j];
                if (a.half.X == 0 || b.half.X == 0)
                    continue;
                var apart = b.place + b.wanted - a.place - a.wanted;
                var overlap = a.half + b.half - Vector2.Abs(apart);
                if (overlap.X <= 0 || overlap.Y <= 0)
                    continue;
                var push = overlap.X < 2 * overlap.Y ? new Vector2(apart.X < 0 ? -overlap.X : overlap.X, 0) : new(0, apart.Y < 0 ? -overlap.Y : overlap.Y);
                a.wanted -= push / 2;
                b.wanted += push / 2;
                hasMoved = true;
            }
        return hasMoved;
    }

    private void Show(float glide)
    {
        if (body is not null && ownerTransform is not null)
            body.Object.Active = !Terrain.Hides(ownerTransform.Position);
        shift += (wanted - shift) * glide;
        if (body is null || groove is null || half.X == 0)
            return;
        body.AnchoredPosition = shift / Transform.LocalScale.X;
        groove.LocalScale = new(Vector2.Lerp(stroke, Vector2.One, whole), 1);
        bossIndicator.Transform.LocalScale = new(float.Lerp(SmallSkull, 1, whole));
        hptext.Alpha = levelText.Alpha = whole;
        if (levelIndicator.Get<Image>() is { } plate)
            plate.Alpha = whole;
    }
}
