namespace Game;

/// <summary>The window that celebrates a new prestige tier.</summary>
public class PrestigePromotion : PromotionScreen
{
    public Image nextPrestigeIcon = null!;
    public Label newPrestigeTitle = null!;

    protected override void Created()
    {
        base.Created();
        newPrestigeTitle.Object.Active = false;
        nextPrestigeIcon.Alpha = 0;
    }

    public void Open(string nextPrestigeIconKey, string newPrestigeTitleText, Action? setCallOnEnd)
    {
        ST.UIManager.SetSpriteAsync(nextPrestigeIcon, nextPrestigeIconKey);
        newPrestigeTitle.Text = newPrestigeTitleText;
        Begin(ShowTier, setCallOnEnd);
    }

    private void ShowTier()
    {
        SwingIn(nextPrestigeIcon);
        SwingIn(newPrestigeTitle);
        newPrestigeTitle.TweenLetterSpacing(20, 10);
    }
}
