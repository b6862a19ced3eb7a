namespace Game;

// The prestige ribbon.
public partial class MainMenuView
{
    public HeroPrestigeRibbon prestigeRibbon = null!;

    public void UpdatePrestigeBanner()
    {
        int tier = ST.SaveManager.playerProgressData.prestigeData.tier;
        var prestige = Hub.prestigeController;
        prestigeRibbon.SetUp(prestige.GetPrestigeIconKey(tier, false), prestige.GetPrestigeTierName(tier));
    }

    private void ShouldShowPrestigeRibbon()
    {
        Hub.prestigeController.OrNull()?.CheckProgressForCurrentTierTasks();
        ShowPrestigeRibbon(isGroupsVisible && HasMenu && Hub.IsInGame());
    }

    private void ShowPrestigeRibbon(bool show)
    {
        prestigeRibbon.Object.Active = show;
        if (show)
            prestigeRibbon.FadeIn();
    }
}
