using System.Numerics;

namespace Game;

/// <summary>Shows something a little later.</summary>
public partial class EnableAfterTime : Component
{
    public SceneObject targetComponent = null!;
    public float delay = 2;

    protected override void Created() => targetComponent.Active = false;

    protected override void Started() => this.CallAfter(() => targetComponent.OrNull()?.Active = true, delay);
}

/// <summary>A light that burns, and does not only shine.</summary>
public partial class FlickingLight : Component
{
    public float minIntensity = 0.25f;
    public float maxIntensity = 1.15f;
    public float flickerDuration = 0.2f;
    private PointLight fireLight = null!;
    private float from, to, part = 1;

    protected override void Started() => fireLight = Object.Get<PointLight>()!;

    /// <summary>Many burn at once, so this takes no memory as a tween would.</summary>
    protected override void Frame()
    {
        if (part >= 1)
            (from, to, part) = (fireLight.Intensity, Rng.Between(minIntensity, maxIntensity), 0);
        part = MathF.Min(1, part + Time.Step / MathF.Max(flickerDuration, 0.001f));
        fireLight.Intensity = float.Lerp(from, to, 1 - (1 - part) * (1 - part));
    }
}

/// <summary>Leads the flat band beside it through some points in a soft bend: strokes of light on a brook, on a pool.</summary>
public sealed class WindingBand : Component
{
    private const float Step = 0.8f;

    /// <summary>In this object's space.</summary>
    public Vector3[] through = [];

    /// <summary>Back to the first.</summary>
    public bool isRing;

    protected override void Created()
    {
        var points = Get<LineRenderer>()!.Points;
        points.Clear();
        int pieces = isRing ? through.Length : through.Length - 1;
        for (int i = 0; i < pieces; i++)
        {
            Vector3 from = At(i), to = At(i + 1);
            int steps = Math.Max(1, (int)(Vector3.Distance(from, to) / Step));
            for (int k = i == 0 ? 0 : 1; k <= steps; k++)
                points.Add(Bend(At(i - 1), from, to, At(i + 2), k / (float)steps));
        }
    }

    private Vector3 At(int index)
    {
        int count = through.Length;
        return Transform.Point(through[isRing ? (index + count) % count : Math.Clamp(index, 0, count - 1)]);
    }

    private static Vector3 Bend(Vector3 before, Vector3 from, Vector3 to, Vector3 after, float part)
    {
        Vector3 curve = 2 * before - 5 * from + 4 * to - after, twist = 3 * from - before - 3 * to + after;
        return 0.5f * (2 * from + part * (to - before + part * (curve + part * twist)));
    }
}

/// <summary>Lets the stripes of a band run.</summary>
public partial class UvScroller : Component
{
    public LineRenderer? targetRenderer;

    /// <summary>Where the stripes begin; they run to (1, 1).</summary>
    public Vector2 scrollDirection = Vector2.UnitX;

    /// <summary>Stripes a second.</summary>
    public float scrollSpeed = 1;

    protected override void Started()
    {
        if (!targetRenderer.Alive())
        {
            Log.Error($"No renderer is assigned to the UvScroller on {Object.Name}");
            return;
        }
        var band = targetRenderer;
        var offset = scrollDirection;
        Tweens.To(band, () => offset, o => band.Offset = (offset = o).X + o.Y, Vector2.One, scrollSpeed).From(scrollDirection).BySpeed().Ease(Ease.Linear)
            .Loops(-1).Link(this);
    }
}

/// <summary>A tree that leans to and fro.</summary>
public partial class TreeSway : Component
{
    public float swayDuration = 2.25f;

    /// <summary>Degrees.</summary>
    public float swayAngle = 7;
    public float swayRandomness = 1;
    public float swayDelay = 0.4f;

    protected override void Started() => Transform
        .TweenLocalRotation(
            new Vector3(0, 0, swayAngle + Rng.Between(-swayRandomness, swayRandomness)), swayDuration + Rng.Between(-0.5f, 0.75f), TurnMode.Added)
        .Ease(Ease.InOutSine).Delay(swayDelay).Loops(-1, LoopMode.BackAndForth);
}

/// <summary>Follows the hero as far as its home allows.</summary>
public partial class SnapToPlayerIfPossible : Component
{
    public float withinRadius = 100;
    public float updateInterval = 0.2f;
    private Vector3 initialPosition;
    private float timer;
    private bool ready;

    protected override void Started()
    {
        initialPosition = Transform.Position;
        this.WhenHeroIsHere(HeroStep.World, () => ready = true);
    }

    protected override void Frame()
    {
        if (!ready || (timer += Time.Step) < updateInterval)
            return;
        timer = 0;
        var hero = ST.GameplayManager.player.Transform.Position;
        if (Vector3.DistanceSquared(Transform.Position, hero) > 1.5f * withinRadius * withinRadius)
            return;
        var way = hero - initialPosition;
        Transform.Position = initialPosition + (way.Length() > withinRadius ? way.Unit() * withinRadius : way);
    }
}

/// <summary>An enemy with manners: he salutes when the hero comes in sight, once, and fights only then.</summary>
public sealed class Saluting : Component
{
    /// <summary>Farther than he would attack from.</summary>
    private const float Sight = 19;

    private const string Salute = "Salute";
    private Enemy enemy = null!;
    private double end;

    private bool IsAtEase => enemy.state is EnemyState.Idle or EnemyState.Roaming;

    protected override void Started() => enemy = Object.Get<Enemy>()!;

    protected override void Frame()
    {
        if (ST.Hero is not { } hero || enemy.state == EnemyState.Spawning)
            return;
        if (!IsAtEase)
            this.Remove();
        else if (end == 0)
        {
            if (Vector3.Distance(hero.Transform.Position, Transform.Position) < Sight)
                Begin(hero);
        }
        else if (Time.Now >= end)
        {
            enemy.animator.PlayAnim("Idle", isForced: true, isCrossFade: true);
            this.Remove();
        }
    }

    private void Begin(PlayerController hero)
    {
        enemy.StopMoving();
        enemy.SetState(EnemyState.Idle);
        enemy.TurnTo(hero.Transform);
        enemy.animator.PlayAnim(Salute, isForced: true, isCrossFade: true);
        end = Time.Now + enemy.animator.GetAnimationDurationInSeconds(Salute);
    }
}
