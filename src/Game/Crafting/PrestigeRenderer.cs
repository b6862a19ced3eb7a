namespace Game;

/// <summary>A prestige tier: badge and name.</summary>
public partial class PrestigeRenderer : Component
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
        SetUpPrestige(prestige.GetPrestigeIconKey(tierId, false), prestige.GetPrestigeTierName(tierId));
    }
}
