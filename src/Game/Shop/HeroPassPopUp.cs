namespace Game;

/// <summary>What the hero pass sells.</summary>
[NotBuilt]
public partial class HeroPassPopUp : Component
{
    [NotBuilt]
    public void SetHeroPassPopUpData(HeroPassType passType, Action? onClose) => NotBuilt.Report();
}
