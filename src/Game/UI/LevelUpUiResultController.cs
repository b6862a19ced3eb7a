namespace Game;

/// <summary>One line of the level-up window.</summary>
public class LevelUpUiResultController : Component
{
    public Image resultIcon = null!;
    public Label resultLine1 = null!;
    public Label resultLine2 = null!;

    public void SetResultText(LevelUpResult result) =>
        (resultIcon.Sprite, resultLine1.Text, resultLine2.Text) = (result.resultIcon, result.resultLine1, result.resultLine2);
}
