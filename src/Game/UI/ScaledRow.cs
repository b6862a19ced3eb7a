namespace Game;

/// <summary>Lines children up side by side over the whole width, by their scales: who grows takes room from the others.</summary>
public sealed partial class ScaledRow : Component
{
    protected override void LateFrame()
    {
        var row = (RectTransform)Transform;
        var children = row.Children;
        float all = 0;
        // By number: this runs in every frame, and a list behind an interface would make an enumerator each time.
        for (int i = 0; i < children.Count; i++)
            all += children[i].LocalScale.X;
        if (all <= 0)
            return;
        // In shares, so that they fit at once when the row changes its width.
        float unit = 1 / all, left = 0;
        for (int i = 0; i < children.Count; i++)
        {
            var rect = (RectTransform)children[i];
            float width = unit * rect.LocalScale.X, edge = left + (width - unit) * rect.Pivot.X;
            (rect.AnchorMin, rect.AnchorMax) = (rect.AnchorMin with { X = edge }, rect.AnchorMax with { X = edge + unit });
            (rect.ExtraSize, rect.AnchoredPosition) = (rect.ExtraSize with { X = 0 }, rect.AnchoredPosition with { X = 0 });
            left += width;
        }
    }
}
