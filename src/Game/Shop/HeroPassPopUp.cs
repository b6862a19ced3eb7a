namespace Game;

/// <summary>Shows the perks of a hero pass, and its price.</summary>
public class HeroPassPopUp : Component
{
    public GenericPopUpBehaviour popUpBehaviour = null!;
    public Label title = null!;
    public Image icon = null!;
    public RectTransform perkContainer = null!;
    public Label perkPrefab = null!;
    public GenericButton buyButton = null!;

    public void SetHeroPassPopUpData(HeroPassType passType, Action? onClose)
    {
        bool isPlus = passType == HeroPassType.HeroPassPlus;
        string product = isPlus ? ZavikIAPManager.HeroPassPlusProductId : ZavikIAPManager.HeroPassProductId;
        title.Text = ST.Text(product);
        ST.UIManager.SetSpriteAsync(icon, isPlus ? "HeroPassPlusBadge" : "HeroPassBadge");
        perkContainer.DestroyAllChildrenImmediate();
        var pass = GameProgressConfig.ShopSettings.HeroPass.GetHeroPassBonus(passType);
        foreach (string line in GameProgressConfig.ShopSettings.HeroPass.GetHeroPassProperties(pass, PassPerks.FreeForEveryone))
            perkPrefab.Instantiate(perkContainer).Text = line.Replace("<br>", " ");
        if (PassPerks.IsActive(passType))
        {
            buyButton.SetButtonTitle(ST.Text("active"));
            buyButton.SetButtonInteractivity(false);
        }
        else
            buyButton.SetButtonIAP(product, onPurchaseSuccess: popUpBehaviour.Close);
        if (onClose is not null)
            popUpBehaviour.OnClose += onClose;
    }
}
