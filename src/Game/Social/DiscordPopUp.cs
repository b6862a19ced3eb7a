namespace Game;

/// <summary>Links the account to the community's chat, and rewards the first link with gems.</summary>
public class DiscordPopUp : PanelWindow
{
    private const int gemReward = 1000;
    public Label errorText = null!;
    public Label benefits = null!;
    public Button discordButton = null!;
    public Button discordButton2 = null!;
    public Button copyCodeButton = null!;
    public SceneObject failedGroup = null!;
    public SceneObject linkedGroup = null!;
    public SceneObject unlinkedGroup = null!;
    private string discordTokenResult = "";

    protected override string? CloseSound => "ButtonNegative";

    private static PlayerClientData Client => ST.GameplayManager.playerClientData;

    protected override void Created()
    {
        base.Created();
        discordButton.Click.Add(OpenDiscord);
        discordButton2.Click.Add(OpenDiscord);
        copyCodeButton.Click.Add(CopyCode);
        copyCodeButton.Interactable = failedGroup.Active = false;
    }

    protected override void Activated() => Client.OnPlayerDiscordIdChanged.While(this, OnPlayerDiscordIdChanged);

    protected override void Opening()
    {
        benefits.Text = ST.Text("discord_benefits", $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(CurrencyType.Gem)}\">{gemReward}");
        linkedGroup.Active = unlinkedGroup.Active = false;
        if (ST.GameServerManager.OrNull() is { } server)
            server.Ask<DiscordTokenData>(this, _ => server.SendGetDiscordToken(UpdateView, FailedToLoad), OnDiscordTokenReceived);
        else
            FailedToLoad("");
    }

    private void OnPlayerDiscordIdChanged(string? discordId) => UpdateView();

    public void UpdateView()
    {
        bool isLinked = Client.PlayerDiscordId is not null;
        linkedGroup.Active = isLinked;
        unlinkedGroup.Active = !isLinked;
        if (isLinked)
            CheckForGemRewards();
    }

    private static void CheckForGemRewards()
    {
        var account = ST.SaveManager.playerAccountData;
        if (account.discordLinkRewardClaimed)
            return;
        account.discordLinkRewardClaimed = true;
        ST.UIManager.RewardsClaimed(new RewardCollection().Grant(CurrencyType.Gem, gemReward));
    }

    private void OnDiscordTokenReceived(DiscordTokenData tokenData)
    {
        discordTokenResult = tokenData.DiscordToken;
        copyCodeButton.Interactable = true;
    }

    private void CopyCode()
    {
        ST.UIManager.BubbleNotification(copyCodeButton.Transform, ST.Text("copied_discord_link"), 3, offset: new(0, 120, 0));
        copyCodeButton.Transform.ClickEffect();
        Device.Clipboard = $"/linkgameaccount player_id: {OutsideServices.Current.Accounts.PlayerId} code: {discordTokenResult}";
    }

    private void OpenDiscord()
    {
        discordButton.Transform.ClickEffect();
        ST.UIManager.OpenPage(OptionsController.discordInviteLink, ST.Text("discord"), ST.Text("discord_no_page"));
    }

    private void FailedToLoad(string errorMessage)
    {
        errorText.Text = ST.Text("error_discord_popup") + (string.IsNullOrEmpty(errorMessage) ? "" : "<br><br>" + ST.Text("error_x", errorMessage));
        failedGroup.Active = true;
    }
}
