namespace Game;

/// <summary>Makes the children of a list appear one after another whenever the list is shown.</summary>
public sealed class Cascade : Component
{
    private const double Seconds = 0.38;

    /// <summary>Seconds between the appearance of one child and the next.</summary>
    public float delay = 0.05f;

    protected override void Activated() => Calls.After(this, 0, () => Play(this, [.. Transform.Children], Seconds, delay, Get<LayoutGroup>()), realTime: true);

    /// <summary>Makes the parts of a page appear one after another: first its direct children, then the contents of its grids.</summary>
    public static void PlayPage(RectTransform page)
    {
        const double seconds = 0.65;
        const float delay = 0.05f;
        var group = page.Get<LayoutGroup>()!;
        var grids = page.Children.Where(static part => part.Object is { Active: true, Name: "Grid" }).ToList();
        // Reset the parts. Some may still be small, because the page was closed during an earlier animation.
        List<Transform> parts = [.. page.Children.Except(grids), .. grids.SelectMany(static grid => grid.Children)];
        foreach (var part in parts)
        {
            Tweens.Stop(part);
            part.LocalScale = System.Numerics.Vector3.One;
        }
        group.Enabled = true;
        ((RectTransform)page.Parent!).LayoutNow();
        Play(group, parts, seconds, delay, group);
    }

    private static void Play(Component owner, List<Transform> parts, double seconds, float delay, LayoutGroup? group)
    {
        // Finish earlier animations. If the list is opened again quickly, its parts may still be growing.
        parts.ForEach(static part => Tweens.Finish(part));
        Tweens.Finish(group);
        // Calculate the layout before the parts shrink, because it depends on their scale.
        ((RectTransform)owner.Transform).LayoutNow();
        group?.Enabled = false;
        int count = 0;
        foreach (var part in parts)
            if (part.Object.Active)
                part.TweenScale(part.LocalScale, seconds).From(System.Numerics.Vector3.Zero).Delay(delay * count++).Ease(Ease.OutBack).RealTime();
        if (group is not null)
            Tweens.Sequence(group).Target(group).Wait(seconds + delay * count).Call(() => group.Enabled = true).RealTime();
    }
}
