namespace Game;

/// <summary>One line of the level-up screen.</summary>
public struct LevelUpResult
{
    public Sprite? resultIcon;
    public string resultLine1;
    public string resultLine2;
}
