namespace Game;

public partial class MainMenuView
{
    public HeroPrestigeRibbon prestigeRibbon = null!;

    public void UpdatePrestigeBanner()
    {
        int tier = ST.SaveManager.playerProgressData.prestigeData.tier;
        var prestige = Hub.prestigeController;
        prestigeRibbon.SetUp(prestige.GetPrestigeIconKey(tier, isBig: false), prestige.GetPrestigeTierName(tier));
    }

    private void ShowPrestigeRibbon(bool show)
    {
        if (prestigeRibbon.Object.Active == show)
            return;
        prestigeRibbon.Object.Active = show;
        if (!show)
            return;
        Hub.prestigeController.OrNull()?.CheckProgressForCurrentTierTasks();
        prestigeRibbon.FadeIn();
    }
}
