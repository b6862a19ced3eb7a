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
        float unit = row.Width / all, left = 0;
        for (int i = 0; i < children.Count; i++)
        {
            var rect = (RectTransform)children[i];
            float width = unit * rect.LocalScale.X;
            rect.Width = unit;
            rect.AnchoredPosition = rect.AnchoredPosition with { X = left + width * rect.Pivot.X };
            left += width;
        }
    }
}
