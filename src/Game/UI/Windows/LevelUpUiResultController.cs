namespace Game;

/// <summary>One line of the level-up window.</summary>
public class LevelUpUiResultController : Component
{
    public Image resultIcon = null!;
    public Label resultLine1 = null!;
    public Label resultLine2 = null!;

    public void SetResultText(LevelUpResult result)
    {
        resultIcon.Sprite = result.resultIcon;
        resultLine1.Text = result.resultLine1;
        resultLine2.Text = result.resultLine2;
    }
}
