namespace Game;

/// <summary>The children of a list come in one by one, each time it is shown.</summary>
public sealed partial class Cascade : Component
{
    private const double Seconds = 0.38;

    /// <summary>Seconds between two of them.</summary>
    public float delay = 0.05f;

    protected override void Activated() => Calls.After(this, 0, Play, realTime: true);

    private void Play()
    {
        // Rows make room by their scale: they may only grow once everybody has a place.
        ((RectTransform)Transform).LayoutNow();
        var group = Get<LayoutGroup>();
        group?.Enabled = false;
        int count = 0;
        foreach (var child in Transform.Children)
            if (child.Object.Active)
                child.TweenScale(child.LocalScale, Seconds).From(System.Numerics.Vector3.Zero).Delay(delay * count++).Ease(Ease.OutBack).RealTime();
        Calls.After(this, Seconds + delay * count, () => group?.Enabled = true, realTime: true);
    }
}
