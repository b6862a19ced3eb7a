using System.Numerics;

namespace Game;

/// <summary>One text over the fight. It moves and fades by itself and then goes back to the manager.</summary>
public sealed class FloatingText : Component
{
    private const float ShakesPerSecond = 20;
    private const float RiseHeight = 1.85f;
    private const float FallDepth = 3;

    /// <summary>Seconds in which it makes room for others.</summary>
    private const float SideStep = 0.11f;

    private enum Motion
    {
        Rise,
        Fall,
        Follow,
    }

    public Label label = null!;

    private Motion motion;
    private float duration;
    private bool realTime;
    private bool isCritical;
    private bool pops;

    // Seconds of fading and of moving. Fading can go on while the game stands still, moving never does.
    private float shown;
    private float moved;

    private Vector3 start;
    private Vector3 way;
    private Transform? target;
    private Vector3 sinking;
    private int shakes;
    private Vector3 shake;

    /// <summary>How far it keeps beside its own way, so that it covers no other text.</summary>
    private Vector3 aside;

    /// <summary>In a crowd of numbers the ordinary ones are small, so that great blows and the fight below stay visible.</summary>
    private float weight = 1;

    /// <summary>Height of the letters in units.</summary>
    public float Size
    {
        get => label.FontSize * label.Transform.LocalScale.Y;
        set => label.FontSize = value / label.Transform.LocalScale.Y;
    }

    /// <summary>Where it is for most of its time, and half the room that it takes there: both as the camera sees them.</summary>
    internal Vector2 Spot { get; private set; }

    internal Vector2 Half { get; private set; }

    /// <summary>Half the room that it takes now, in units.</summary>
    internal Vector2 HalfSize => label.RoughSize * (label.Transform.Scale.X / 2);

    /// <summary>It moves as its kind does, but beside the others.</summary>
    internal void KeepClearOf(FloatingText[] others, int count)
    {
        if (GameCamera.World.OrNull()?.Transform is not { } camera)
            return;
        var usual = start + motion switch
        {
            Motion.Rise when !isCritical => way * 0.3f + Vector3.UnitY * (RiseHeight * 0.84f),
            Motion.Fall => way * 0.3f,
            _ => Vector3.Zero,
        };
        // Those that follow somebody all go the same way: only what is beside it counts.
        bool follows = motion == Motion.Follow;
        if (follows)
        {
            int beside = 0;
            for (int i = 0; i < count; i++)
                beside += others[i].motion == Motion.Follow ? 1 : 0;
            weight = Math.Clamp(1.16f - 0.08f * beside, 0.5f, 1);
        }
        else if (!isCritical)
            weight = Math.Clamp(1.1f - 0.02f * count, 0.65f, 1);
        Half = new Vector2(label.PreferredWidth * label.Transform.LocalScale.X, Size) * (weight / 2);
        var middle = follows ? default : new Vector2(Vector3.Dot(usual, camera.Right), Vector3.Dot(usual, camera.Up));
        var step = Half * new Vector2(follows ? 2 : 1.16f, 1.96f);
        Spot = middle;
        foreach (var place in follows ? placesBeside : places)
            if (IsFree(Spot = middle + place * step))
                break;
        var shift = Spot - middle;
        aside = camera.Right * shift.X + camera.Up * shift.Y;

        bool IsFree(Vector2 spot)
        {
            const float touching = 0.92f;
            for (int i = 0; i < count; i++)
                if (others[i] is var other && follows == (other.motion == Motion.Follow) && Vector2.Abs(other.Spot - spot) is var apart
                    && apart.X < (other.Half.X + Half.X) * touching && apart.Y < (other.Half.Y + Half.Y) * touching)
                    return false;
            return true;
        }
    }

    /// <summary>Columns and rows around a text's own place, nearest first: rather up than aside.</summary>
    private static readonly Vector2[] places =
        [.. from x in Enumerable.Range(-3, 7) from y in Enumerable.Range(0, 7) orderby 1.5f * Math.Abs(x) + y select new Vector2(x, y)];

    /// <summary>Around the hero: aside first, then in a second row below.</summary>
    private static readonly Vector2[] placesBeside = [.. from y in Enumerable.Range(0, 3) from x in new[] { 0, 1, -1, 2, -2 } select new Vector2(x, -y)];

    /// <summary>Rises from another place.</summary>
    internal void StartFrom(Vector3 place) => (start, aside) = (place, default);

    /// <summary>Pops up and falls over; a critical one trembles.</summary>
    public void Rise(float seconds, bool timeScaleIndependent, bool critical)
    {
        var aside = Rng.InDisc() * 1.5f;
        Begin(Motion.Rise, seconds, timeScaleIndependent, critical, true, critical ? Vector3.Zero : new(aside.X, -1.5f, aside.Y));
    }

    /// <summary>Drops down: ticks of lasting damage.</summary>
    public void Fall(float seconds, bool timeScaleIndependent) =>
        Begin(Motion.Fall, seconds, timeScaleIndependent, false, false, -Vector3.UnitY * FallDepth);

    /// <summary>Stays beside somebody and sinks.</summary>
    public void Follow(float seconds, bool timeScaleIndependent, bool critical, Transform? snapTo, bool pops, bool isRandomOffset)
    {
        target = snapTo;
        sinking = -Vector3.UnitY * FallDepth;
        var beside = isRandomOffset ? Transform.Right * Rng.Between(-0.4f, 0.4f) + Transform.Up * Rng.Between(-0.4f, 0.4f) : Vector3.Zero;
        Begin(Motion.Follow, seconds, timeScaleIndependent, critical && pops, pops, new Vector3(0.85f, -FallDepth, 0) + beside);
    }

    protected override void Frame()
    {
        shown += realTime ? Time.RealStep : Time.Step;
        moved += Time.Step;
        Show();
    }

    private void Begin(Motion kind, float seconds, bool timeScaleIndependent, bool critical, bool popsUp, Vector3 goal)
    {
        (motion, duration, realTime, isCritical, pops, way) = (kind, seconds, timeScaleIndependent, critical, popsUp, goal);
        (shown, moved, shakes, shake, aside, weight, start) = (0, 0, 0, Vector3.Zero, Vector3.Zero, 1, Transform.Position);
        Object.Active = true;
        Show();
    }

    private void Show()
    {
        // When it begins to fade, and how long that takes, in parts of the duration.
        var (fades, fading) = motion switch
        {
            Motion.Rise => (0.5f, 0.125f),
            Motion.Fall => (0.25f, 0.25f),
            _ => (pops ? 1 : 0.625f, 0.125f),
        };
        float part = shown / duration;
        if (part >= fades + fading)
        {
            ST.FloatingTextManager.Return(this);
            return;
        }
        label.Alpha = Ease.OutQuad.At(Maths.Clamp01(part * 8)) * (1 - Ease.OutQuad.At(Maths.Clamp01((part - fades) / fading)));
        Tremble();
        float from = motion == Motion.Rise ? isCritical ? 2 : 1.5f : isCritical ? 1.85f : 1.35f;
        float scale = pops ? Maths.Lerp(from, 1, Ease.OutBounce.At(Maths.Clamp01(part * 2))) : 1;
        Transform.LocalScale = new(scale * weight + (motion == Motion.Follow ? shake.X * 0.12f : 0));
        Move();
    }

    private void Move()
    {
        float part = Maths.Clamp01(moved / duration);
        var from = start + aside * Ease.OutCubic.At(Maths.Clamp01(moved / SideStep));
        switch (motion)
        {
            case Motion.Rise when isCritical:
                Transform.Position = from + shake * 0.125f;
                break;
            case Motion.Rise:
                Transform.Position = from + way * part + Vector3.UnitY * (4 * RiseHeight * part * (1 - part));
                break;
            case Motion.Fall:
                Transform.Position = from + way * Ease.InQuad.At(Maths.Clamp01(part * 2));
                break;
            case Motion.Follow when target.Alive():
                Transform.Position = target.Position + way - sinking + aside;
                // What is said or warned of is read to its end; numbers are gone before that matters.
                if (!pops && GameCamera.World.OrNull() is { } camera)
                    Transform.Position = WorldLabel.InPicture(
                        camera, Transform.Position, MathF.Min(label.PreferredWidth, label.Rect.Width) * label.Transform.LocalScale.X);
                sinking *= 1 - Maths.Clamp01(Time.Step * 0.7f);
                break;
        }
    }

    /// <summary>Another push every now and then, as long as the game runs.</summary>
    private void Tremble()
    {
        if (!isCritical || (int)(moved * ShakesPerSecond) is var count && count == shakes)
            return;
        shakes = count;
        shake = Rng.OnSphere();
    }
}
