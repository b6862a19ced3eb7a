using System.Numerics;

namespace Game;

// Keeps health bars readable when there are many. Only the most important ones have their full size: those of the hero's targets, elites and bosses. In a
// crowd, only one target has a full bar. All others shrink to thin lines. If bars would cover each other or the hero, their `body` moves aside, while the bars
// themselves stay above their actors.
public partial class HpBarController
{
    /// <summary>How long a bar takes to shrink, in seconds.</summary>
    private const float ShrinkSeconds = 0.125f;

    // `shrunkenSize`: size of a shrunken bar relative to a full one. `halfSpace`: half the space in units that a full bar needs at scale 1.
    private static readonly Vector2 shrunkenSize = new(0.55f, 0.5f), halfSpace = new(0.95f, 0.17f);

    /// <summary>Scale of the skull icon on shrunken bars.</summary>
    private const float SmallSkull = 0.62f;

    /// <summary>Opacity of shrunken bars in the densest crowd. There are dozens of them, and their red must not distract from danger zones.</summary>
    private const float CrowdedAlpha = 0.35f;

    /// <summary>Maximum number of passes per frame in which overlapping bars are moved apart.</summary>
    private const int MaxPasses = 6;

    /// <summary>Rate at which bars approach their new position. Higher values are faster.</summary>
    private const float GlideRate = 14;

    private static readonly List<HpBarController> shownBars = [];
    private static int arrangedFrame;

    /// <summary>Maximum number of targets, elites and bosses whose bars have their full size.</summary>
    private const int MaxFull = 3;

    /// <summary>Whether only the bar of <see cref="mainTarget"/> has its full size. True if too many enemies are important, or if the hero is dead.</summary>
    private static bool isCrowded;

    /// <summary>The target whose bar is full in a crowd. It stays the same until the hero loses it.</summary>
    private static QVActor? mainTarget;

    /// <summary>The part of the bar that moves.</summary>
    public RectTransform? body;

    /// <summary>The part of the bar that shrinks.</summary>
    public RectTransform? groove;

    private QVActor? owner;
    private QVActor? Owner => owner ??= ownerTransform.OrNull()?.Object.Get<QVActor>();

    /// <summary>
    /// Size of the bar: 1 for a full bar, 0 for a shrunken one. New bars are shrunken. Otherwise, the first hit on a crowd would show many full bars for a moment.
    /// </summary>
    private float fullness;

    // The bar's original position, its current and its intended offset, and half its size. All of them are measured along the camera's right and up axes.
    private Vector2 position, currentOffset, wantedOffset, halfSize;

    // The first bar arranges all of them. This must happen after all actors have moved.
    protected override void LateFrame()
    {
        if (arrangedFrame == Time.Frame || GameCamera.World.OrNull()?.Transform is not { } camera)
            return;
        arrangedFrame = Time.Frame;
        var targets = ST.Hero?.targeter.OrNull()?.activeTargets;
        if (mainTarget is null || targets?.Contains(mainTarget) != true)
            mainTarget = targets is { Count: > 0 } ? targets.First() : null;
        int important = 0;
        foreach (var bar in shownBars)
            important += bar.IsImportant(targets) ? 1 : 0;
        isCrowded = important > MaxFull || ST.Hero?.isDead == true;
        foreach (var bar in shownBars)
            bar.Measure(camera, targets);
        var hero = HeroSpace.Center(camera);
        for (int round = 0; round < MaxPasses; round++)
        {
            // The hero comes last, because it is worse if a bar covers him than if it covers another bar.
            bool hasMoved = MoveApart();
            if (!(hero is { } center && MoveAwayFromHero(center)) && !hasMoved)
                break;
        }
        float glide = 1 - MathF.Exp(-GlideRate * Time.RealStep);
        foreach (var bar in shownBars)
            bar.Show(glide);
    }

    private bool IsImportant(HashSet<QVActor>? targets) => bossIndicator.Active || Owner is { } actor && targets?.Contains(actor) == true;

    private bool IsFull(HashSet<QVActor>? targets) => forPlayer || ownerTransform is null || (isCrowded ? Owner == mainTarget : IsImportant(targets));

    private void Measure(Transform camera, HashSet<QVActor>? targets)
    {
        fullness = Maths.Clamp01(fullness + (IsFull(targets) ? 1 : -1) * Time.RealStep / ShrinkSeconds);
        var at = Transform.Position;
        position = new(Vector3.Dot(at, camera.Right), Vector3.Dot(at, camera.Up));
        halfSize = Vector2.Lerp(halfSpace * new Vector2(shrunkenSize.X, 0.6f), halfSpace, fullness) * Transform.LocalScale.X;
        wantedOffset = default;
    }

    /// <summary>Moves bars away from the hero, up, down or sideways, whichever way is shortest. Returns whether any bar has moved.</summary>
    private static bool MoveAwayFromHero(Vector2 center)
    {
        bool hasMoved = false;
        foreach (var bar in shownBars)
        {
            if (bar.forPlayer || bar.halfSize.X == 0)
                continue;
            var way = HeroSpace.WayOut(bar.position + bar.wantedOffset - center, bar.halfSize);
            bar.wantedOffset += way;
            hasMoved |= way != default;
        }
        return hasMoved;
    }

    /// <summary>Moves overlapping bars apart, each by half the overlap. Returns whether any bar has moved.</summary>
    private static bool MoveApart()
    {
        bool hasMoved = false;
        for (int i = 0; i < shownBars.Count; i++)
            for (int j = i + 1; j < shownBars.Count; j++)
            {
                HpBarController a = shownBars[i], b = shownBars[j];
                if (a.halfSize.X == 0 || b.halfSize.X == 0)
                    continue;
                var offset = b.position + b.wantedOffset - a.position - a.wantedOffset;
                var overlap = a.halfSize + b.halfSize - Vector2.Abs(offset);
                if (overlap.X <= 0 || overlap.Y <= 0)
                    continue;
                var push = overlap.X < 2 * overlap.Y ? new Vector2(offset.X < 0 ? -overlap.X : overlap.X, 0) : new(0, offset.Y < 0 ? -overlap.Y : overlap.Y);
                a.wantedOffset -= push / 2;
                b.wantedOffset += push / 2;
                hasMoved = true;
            }
        return hasMoved;
    }

    private void Show(float glide)
    {
        if (body is not null && ownerTransform is not null)
            body.Object.Active = !Terrain.Hides(ownerTransform.Position);
        currentOffset += (wantedOffset - currentOffset) * glide;
        if (body is null || groove is null || halfSize.X == 0)
            return;
        body.AnchoredPosition = currentOffset / Transform.LocalScale.X;
        groove.LocalScale = new(Vector2.Lerp(shrunkenSize, Vector2.One, fullness), 1);
        groove.Get<CanvasGroup>()?.Alpha = float.Lerp(1, CrowdedAlpha, CameraRig.Crowding * (1 - fullness));
        bossIndicator.Transform.LocalScale = new(float.Lerp(SmallSkull, 1, fullness));
        hptext.Alpha = levelText.Alpha = fullness;
        if (levelIndicator.Get<Image>() is { } plate)
            plate.Alpha = fullness;
    }
}
