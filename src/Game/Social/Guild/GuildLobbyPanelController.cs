namespace Game;

/// <summary>Shows the members of the player's guild.</summary>
public class GuildLobbyPanelController : Component
{
    public GuildMemberListItemController memberListItemPrefab = null!;
    public Label membersText = null!;
    public Label leaderText = null!;
    public Label clanPowerText = null!;
    public Label clanDescriptionText = null!;
    public RectTransform membersContainer = null!;
    public RectTransform membersContainerParent = null!;
    public RectTransform[] icons = [];
    public RectTransform[] infoContainers = [];

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    private static GuildController Guild => ST.GameplayManager.guildController;

    private GuildInfoAnimation infoAnimation = null!;

    protected override void Created() => infoAnimation = new(infoContainers, membersContainerParent);

    protected override void Activated()
    {
        Guild.OnGuildMemberRoleUpdate.While(this, UpdateLobby);
        Server?.OnGuildPlayerJoin.While(this, OnJoin);
        Server?.OnGuildPlayerLeave.While(this, OnLeave);
        Server?.OnGuildMenu.While(this, OnGuildMenu);
        Server?.OnGuildContributionUpdate.While(this, OnContribution);
        Server?.OnGuildPlayerOnline.While(this, OnOnline);
        Server?.OnGuildPlayerOffline.While(this, OnOffline);
        UpdateLobby();
        infoAnimation.Play();
        foreach (var icon in icons)
            icon.TweenScale(1, 0.5).From(System.Numerics.Vector3.Zero).Ease(Ease.OutBack);
        leaderText.TweenText(leaderText.Text, 1);
        membersText.TweenText(membersText.Text, 1);
        clanPowerText.TweenText(clanPowerText.Text, 1);
    }

    private void OnJoin(GuildPlayerJoinData data)
    {
        Guild.AddGuildMemberData(data.Player);
        UpdateLobby();
    }

    private void OnLeave(GuildPlayerLeaveData data)
    {
        Guild.RemoveGuildMemberData(data.PlayerId);
        UpdateLobby();
    }

    private void OnGuildMenu(GuildData data) => UpdateLobby();

    private void OnContribution(GuildContributionUpdateData data) => UpdateLobby();

    private void OnOnline(GuildPlayerOnlineData data) => UpdateLobby();

    private void OnOffline(GuildPlayerOfflineData data) => UpdateLobby();

    public void UpdateLobby()
    {
        if (Guild.GetPlayerGuildData() is not { } guild)
            return;
        leaderText.Text = RichText.Literal(guild.GuildMembers.Find(member => member.PlayerId == guild.GuildMasterId)?.PlayerName ?? "");
        membersText.Text = $"{Guild.GetGuildMemberCount()} / {guild.GuildMaxMemberCount}";
        clanPowerText.Text = $"<sprite name=heroPower> {ST.FormatNumber(guild.GuildTotalAttackPower)}";
        clanDescriptionText.Text = RichText.Literal(guild.GuildDescription ?? "");
        membersContainer.DestroyAllChildren();
        foreach (var member in Sort(Guild.GetGuildMembersList(), guild.GuildMasterId))
            memberListItemPrefab.Instantiate(membersContainer).SetPlayerData(member, ignoreCanvasGroup: false, readOnly: false);
    }

    internal static IEnumerable<PublicPlayerDataSmall> Sort(List<PublicPlayerDataSmall> members, string masterId) => members
        .OrderByDescending(static m => m.IsOnline).ThenByDescending(m => m.PlayerId == masterId)
        .ThenByDescending(static m => m.PlayerLevel).ThenByDescending(static m => m.MaxAttackPower);
}

/// <summary>Animates a guild's information and the list of its members, which slide in.</summary>
internal sealed class GuildInfoAnimation(RectTransform[] infoBoxes, RectTransform members)
{
    private float[] boxPositions = [.. infoBoxes.Select(static box => box.AnchoredPosition.Y)];
    private float listPosition = members.AnchoredPosition.Y;
    private bool isWide = Canvas.IsWide;

    public void Play()
    {
        // If the shape of the game window has changed, the boxes and the list have new positions.
        if (isWide != Canvas.IsWide)
        {
            boxPositions = [.. infoBoxes.Select(static box => box.AnchoredPosition.Y)];
            listPosition = members.AnchoredPosition.Y;
            isWide = Canvas.IsWide;
        }
        foreach (var (i, box) in infoBoxes.Index())
            box.TweenAnchoredY(boxPositions[i], 0.35).From(-100);
        members.TweenAnchoredY(listPosition, 0.5).From(-50);
    }
}
