namespace Game;

/// <summary>Arranges its children side by side over the whole width, in proportion to their scale. A child that grows takes space from the others.</summary>
public sealed class ScaledRow : Component
{
    protected override void LateFrame()
    {
        var row = (RectTransform)Transform;
        var children = row.Children;
        float all = 0;
        // Don't use foreach. This runs every frame, and enumerating the list through its interface would allocate memory each time.
        for (int i = 0; i < children.Count; i++)
            all += children[i].LocalScale.X;
        if (all <= 0)
            return;
        // Set anchors instead of widths, so that the children immediately fit when the width of the row changes.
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
