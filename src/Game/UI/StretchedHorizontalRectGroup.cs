namespace Game;

/// <summary>Refers to the scroll view of a row of pages (see <see cref="StretchedHorizontalScrollItem"/>).</summary>
public sealed partial class StretchedHorizontalRectGroup : Component
{
    public ScrollView? scrollRect;
}
