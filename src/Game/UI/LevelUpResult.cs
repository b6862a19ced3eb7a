namespace Game;

/// <summary>One line of the level-up screen.</summary>
public struct LevelUpResult
{
    public Sprite? resultIcon;
    public string resultLine1;
    public string resultLine2;

    /// <summary>The second line for several levels at once, where it tells an amount.</summary>
    public Func<int, string>? resultLine2OfLevels;

    public readonly LevelUpResult For(int levels) =>
        levels > 1 && resultLine2OfLevels is { } tell ? this with { resultLine2 = tell(levels) } : this;
}
