namespace Game;

/// <summary>Shows a member of a guild.</summary>
public class GuildMemberListItemController : Component
{
    public Button inspectButton = null!;
    public Button? manageButton;
    public Image playerAvatarImage = null!;
    public Image leaderIcon = null!;
    public Image officerIcon = null!;
    public Label playerNameText = null!;
    public Label playerLevelText = null!;
    public Label playerOnlineText = null!;
    public Label playerAttackPower = null!;
    public Label playerContributions = null!;
    public CanvasGroup canvasGroup = null!;
    public SceneObject prestigeGroup = null!;
    public PrestigeRenderer prestigeRenderer = null!;

    [NotAuthored] public string playerId = "";

    private static GuildController Guild => ST.GameplayManager.guildController;

    private static bool IsManager => Guild.IsGuildLeader() || Guild.IsGuildOfficer();

    internal static string GetOnlineText(bool isOnline, DateTime lastLogin) =>
        isOnline ? $"<color=green>{ST.Text("online")}</color>" : $"{ST.Text("last_seen")} {ST.GetRelativeTime(lastLogin)}";

    public void SetPlayerData(PublicPlayerDataSmall playerData, bool ignoreCanvasGroup, bool readOnly)
    {
        playerId = playerData.PlayerId;
        bool isOwn = playerId == GuildController.OwnId, isOnline = playerData.IsOnline || isOwn;
        leaderIcon.Object.Active = playerData.Guild?.GuildRank == PlayerGuildRank.Master;
        officerIcon.Object.Active = playerData.Guild?.GuildRank == PlayerGuildRank.Officer;
        playerNameText.Text = RichText.Literal(playerData.PlayerName) + (playerData.AccountDisabled ? " (Ban)" : "");
        if (playerData.AccountDisabled)
            playerNameText.Color = Color.Red;
        playerLevelText.Text = ST.Text("level_x", playerData.PlayerLevel);
        playerOnlineText.Text = GetOnlineText(isOnline, playerData.LastLoginDate);
        playerOnlineText.Color = Color.White.WithAlpha(isOnline ? 1 : 0.75f);
        canvasGroup.Alpha = isOnline || ignoreCanvasGroup ? 1 : 0.4f;
        playerAvatarImage.Sprite = ST.UIManager.GetAvatarSprite((int)playerData.PlayerAvatarIndex);
        playerAttackPower.Text = $"<sprite name=heroPower> {ST.FormatNumber((long)playerData.MaxAttackPower)}";
        playerContributions.Text = playerData.Guild is { } guild ? $"<sprite name=\"ClanContribution\"> {ST.FormatNumber((long)guild.GuildContributedXp)}" : "";
        prestigeGroup.Active = playerData.PrestigeLevel is >= 0 and < Game.InspectPlayer.PrestigeTiers;
        if (prestigeGroup.Active)
            prestigeRenderer.SetUpPrestige(playerData.PrestigeLevel!.Value);
        inspectButton.Click.Clear();
        inspectButton.Click.Add(InspectPlayer);
        if (manageButton.OrNull() is not { } manage)
            return;
        manage.Click.Clear();
        manage.Click.Add(() => ManagePlayer(playerData));
        manage.Object.Active = !readOnly && !isOwn && IsManager;
    }

    public void InspectPlayer() => ST.UIManager.OpenPlayerInspect(playerId);

    public void ManagePlayer(PublicPlayerDataSmall playerData)
    {
        if (IsManager && ST.UIManager.activeGuildMenu.OrNull() is { } menu)
            menu.memberManagementPrefab.Instantiate(menu.frontOfFooter).SetPlayerData(playerData);
    }
}
