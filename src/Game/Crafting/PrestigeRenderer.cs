namespace Game;

/// <summary>Shows the icon and name of a prestige tier.</summary>
public class PrestigeRenderer : Component
{
    public Image prestigeIcon = null!;
    public Label prestigeText = null!;

    public void SetUpPrestige(string spriteKey, string prestigeName)
    {
        ST.UIManager.SetSpriteAsync(prestigeIcon, spriteKey);
        prestigeText.Text = prestigeName;
    }

    public void SetUpPrestige(int tierId)
    {
        var prestige = ST.GameplayManager.prestigeController;
        SetUpPrestige(prestige.GetPrestigeIconKey(tierId, isBig: false), prestige.GetPrestigeTierName(tierId));
    }
}
