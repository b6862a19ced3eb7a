namespace Game;

/// <summary>Data for one line of the level-up window.</summary>
public struct LevelUpResult
{
    public Sprite? resultIcon;
    public string resultLine1;
    public string resultLine2;

    /// <summary>Returns the second line when several levels are celebrated together. Null if the line doesn't depend on their number.</summary>
    public Func<int, string>? resultLine2OfLevels;

    public readonly LevelUpResult For(int levels) =>
        levels > 1 && resultLine2OfLevels is { } describe ? this with { resultLine2 = describe(levels) } : this;
}
