namespace Game;

/// <summary>Holds the scroll view of a row of such pages.</summary>
public sealed partial class StretchedHorizontalRectGroup : Component
{
    public ScrollView? scrollRect;
}
