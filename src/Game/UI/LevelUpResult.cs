namespace Game;

/// <summary>Data for one line of the level-up window.</summary>
public struct LevelUpResult
{
    public Sprite? resultIcon;
    public string resultLine1;
    public string resultLine2;

    /// <summary>Creates the second line for several levels at once, or null if it is the same as for one level.</summary>
    public Func<int, string>? resultLine2OfLevels;

    public readonly LevelUpResult For(int levels) =>
        levels > 1 && resultLine2OfLevels is { } describe ? this with { resultLine2 = describe(levels) } : this;
}
