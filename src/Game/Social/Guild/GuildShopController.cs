using System.Numerics;

namespace Game;

/// <summary>Opens the guild's shop if the guild's level is high enough.</summary>
public class GuildShopController : Component
{
    private const int RequiredLevel = 3;
    private const float HeaderOffset = 40;

    public Label description = null!;
    public Button button = null!;

    protected override void Created() => button.Click.Add(() => OpenShop().Forget());

    protected override void Activated() => UpdateSelf();

    public void UpdateSelf()
    {
        if (ST.GameplayManager.guildController.GetPlayerGuildData() is not { } guild)
            return;
        bool isOpen = guild.GuildProgress.Level >= RequiredLevel;
        description.Text = GuildController.Clan(isOpen ? "clan_shop_welcome" : "clan_shop_message");
        button.Object.Active = isOpen;
        if (isOpen)
            OpenShop().Forget();
    }

    public async Task OpenShop()
    {
        var vendor = await ST.UIManager.OpenVendorWindow(VendorType.ClanShop);
        if (!vendor.Alive() || ST.UIManager.activeGuildMenu.OrNull() is not { } menu)
            return;
        vendor.Transform.SetParent(menu.frontOfFooter, keepWorldPose: false);
        // Move the window down, because the header of the guild window would cover it.
        ((RectTransform)vendor.Transform).AnchoredPosition -= new Vector2(0, HeaderOffset);
    }
}
