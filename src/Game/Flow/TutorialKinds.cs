namespace Game;

/// <summary>Where the text stands beside the cut-out.</summary>
public enum TextPlacement
{
    Above = 0,
    Below = 1,
    Left = 2,
    Right = 3,
}
