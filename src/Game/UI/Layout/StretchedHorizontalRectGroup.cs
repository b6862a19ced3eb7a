namespace Game;

/// <summary>Not used by the game: stores the scroll view that contains a row of pages (see <see cref="StretchedHorizontalScrollItem"/>).</summary>
public sealed class StretchedHorizontalRectGroup : Component
{
    public ScrollView? scrollRect;
}
