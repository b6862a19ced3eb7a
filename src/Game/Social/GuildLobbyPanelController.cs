namespace Game;

/// <summary>Who belongs to the guild.</summary>
public partial class GuildLobbyPanelController : Component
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

    private static GameServerManager? Server => ST.GameServerManager;

    private static GuildController Guild => ST.GameplayManager.guildController;

    private EntranceOfFacts entrance = null!;

    protected override void Created() => entrance = new(infoContainers, membersContainerParent);

    protected override void Activated()
    {
        Guild.OnGuildMemberRoleUpdate += UpdateLobby;
        Server?.OnGuildPlayerJoin += OnJoin;
        Server?.OnGuildPlayerLeave += OnLeave;
        UpdateLobby();
        entrance.Play();
        foreach (var icon in icons)
            icon.TweenScale(1, 0.5).From(System.Numerics.Vector3.Zero).Ease(Ease.OutBack);
        leaderText.TweenText(leaderText.Text, 1);
        membersText.TweenText(membersText.Text, 1);
        clanPowerText.TweenText(clanPowerText.Text, 1);
    }

    protected override void Deactivated()
    {
        Guild.OnGuildMemberRoleUpdate -= UpdateLobby;
        Server?.OnGuildPlayerJoin -= OnJoin;
        Server?.OnGuildPlayerLeave -= OnLeave;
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
            memberListItemPrefab.Instantiate(membersContainer).SetPlayerData(member, false, false);
    }

    internal static IEnumerable<PublicPlayerDataSmall> Sort(List<PublicPlayerDataSmall> members, string masterId) => members
        .OrderByDescending(static m => m.IsOnline).ThenByDescending(m => m.PlayerId == masterId)
        .ThenByDescending(static m => m.PlayerLevel).ThenByDescending(static m => m.MaxAttackPower);
}

/// <summary>A guild's facts slide in, and the list of its members below them.</summary>
internal sealed class EntranceOfFacts(RectTransform[] facts, RectTransform members)
{
    private float[] heights = [.. facts.Select(static box => box.AnchoredPosition.Y)];
    private float listHeight = members.AnchoredPosition.Y;
    private bool isWide = Canvas.IsWide;

    public void Play()
    {
        // Another shape of the window has put them elsewhere.
        if (isWide != Canvas.IsWide)
            (heights, listHeight, isWide) = ([.. facts.Select(static box => box.AnchoredPosition.Y)], members.AnchoredPosition.Y, Canvas.IsWide);
        foreach (var (i, box) in facts.Index())
            box.TweenAnchoredY(heights[i], 0.35).From(-100);
        members.TweenAnchoredY(listHeight, 0.5).From(-50);
    }
}
