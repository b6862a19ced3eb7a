namespace Game;

/// <summary>Not used by the game: keeps its rectangle as wide as the game window.</summary>
public sealed class StretchedHorizontalScrollItem : Component
{
    private float width;

    protected override void Frame()
    {
        if (!ST.UIManager.Alive() || Maths.NearlyEqual(ST.UIManager.GetSize().X, width))
            return;
        width = ST.UIManager.GetSize().X;
        ((RectTransform)Transform).Width = width;
    }
}
