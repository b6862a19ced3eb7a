using System.Numerics;

namespace Game;

/// <summary>One text over the fight. It moves and fades by itself and then goes back to the manager.</summary>
public sealed class FloatingText : Component
{
    private const float ShakesPerSecond = 20;
    private const float RiseHeight = 1.85f;
    private const float FallDepth = 3;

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

    // What fades has one clock, what moves has another: it stands still with the game.
    private float shown;
    private float moved;

    private Vector3 start;
    private Vector3 way;
    private Transform? target;
    private Vector3 sinking;
    private int shakes;
    private Vector3 shake;

    /// <summary>Height of the letters in units.</summary>
    public float Size
    {
        get => label.FontSize * label.Transform.LocalScale.Y;
        set => label.FontSize = value / label.Transform.LocalScale.Y;
    }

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
        (shown, moved, shakes, shake, start) = (0, 0, 0, Vector3.Zero, Transform.Position);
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
            RootManager.floatingTextManager.Return(this);
            return;
        }
        label.Alpha = Ease.OutQuad.At(Maths.Clamp01(part * 8)) * (1 - Ease.OutQuad.At(Maths.Clamp01((part - fades) / fading)));
        Tremble();
        float from = motion == Motion.Rise ? isCritical ? 2 : 1.5f : isCritical ? 1.85f : 1.35f;
        float scale = pops ? Maths.Lerp(from, 1, Ease.OutBounce.At(Maths.Clamp01(part * 2))) : 1;
        Transform.LocalScale = new(scale + (motion == Motion.Follow ? shake.X * 0.12f : 0));
        Move();
    }

    private void Move()
    {
        float part = Maths.Clamp01(moved / duration);
        switch (motion)
        {
            case Motion.Rise when isCritical:
                Transform.Position = start + shake * 0.125f;
                break;
            case Motion.Rise:
                Transform.Position = start + way * part + Vector3.UnitY * (4 * RiseHeight * part * (1 - part));
                break;
            case Motion.Fall:
                Transform.Position = start + way * Ease.InQuad.At(Maths.Clamp01(part * 2));
                break;
            case Motion.Follow when target.Alive():
                Transform.Position = target.Position + way - sinking;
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
