namespace Game;

/// <summary>Lets the leader change a member's rank, and lets the leader and officers remove members.</summary>
public class MemberManagementController : Component
{
    public GenericPopUpBehaviour popUp = null!;
    public GuildMemberListItemController memberDetails = null!;
    public Button kickButton = null!;

    /// <summary>Parts of <see cref="memberDetails"/> that this window doesn't need.</summary>
    public SceneObject[] disableParts = [];
    public SceneObject roleGroup = null!;
    public Toggle memberToggle = null!;
    public Toggle officerToggle = null!;

    private PublicPlayerDataSmall _viewingPlayerData = new();
    private SceneObject? RaycastBlocker;

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    private static GuildController Guild => ST.GameplayManager.guildController;

    /// <summary>The member's current rank. The guild's data may have been replaced since the window was opened.</summary>
    private PlayerGuildRank Rank =>
        (Guild.GetGuildMemberData(_viewingPlayerData.PlayerId) ?? _viewingPlayerData).Guild?.GuildRank ?? PlayerGuildRank.Member;

    private string MemberName => RichText.Literal(_viewingPlayerData.PlayerName);

    public void SetPlayerData(PublicPlayerDataSmall playerData)
    {
        _viewingPlayerData = playerData;
        memberDetails.SetPlayerData(playerData, ignoreCanvasGroup: true, readOnly: false);
        kickButton.Click.Clear();
        kickButton.Click.Add(KickPlayer);
        kickButton.Object.Active = Rank switch
        {
            PlayerGuildRank.Member => Guild.IsGuildLeader() || Guild.IsGuildOfficer(),
            PlayerGuildRank.Officer => Guild.IsGuildLeader(),
            _ => false,
        };
        roleGroup.Active = Guild.IsGuildLeader();
        ShowRank();
        memberToggle.Changed.Add(isOn => ChangeRank(isOn, PlayerGuildRank.Member));
        officerToggle.Changed.Add(isOn => ChangeRank(isOn, PlayerGuildRank.Officer));
        foreach (var part in disableParts)
            part.Active = false;
    }

    public void KickPlayer() => ST.UIManager.ShowGenericPopUp(
        GuildController.Clan("kick_member_popup_title"), GuildController.Clan("kick_member_popup_desc", MemberName),
        [
            new(ST.Text("no"), ButtonGenericTypes.Negative),
            new(ST.Text("yes"), ButtonGenericTypes.Positive, Kick) { NeedsClick = true },
        ]);

    private void Kick() => Server?.Ask(
        this, server => server.SendKickGuildMember(_viewingPlayerData.PlayerId), OnKicked, static error => ST.UIManager.ShowError(error.Message, 350), ShowWaiting);

    private void ShowRank()
    {
        memberToggle.SetSilently(Rank == PlayerGuildRank.Member);
        officerToggle.SetSilently(Rank == PlayerGuildRank.Officer);
    }

    private void ChangeRank(bool isOn, PlayerGuildRank rank)
    {
        if (isOn && rank != Rank && !RaycastBlocker.Alive())
            Server?.Ask(
                this, server => server.SendGuildChangeMemberRank(_viewingPlayerData.PlayerId, rank),
                ShowRank, static error => ST.UIManager.ShowError(error.Message, 400), ShowWaiting);
    }

    private void ShowWaiting(bool isWaiting)
    {
        RaycastBlocker.OrNull()?.Destroy();
        RaycastBlocker = isWaiting ? ST.UIManager.ShowGenericLoading(null) : null;
        if (!isWaiting)
            ShowRank();
    }

    private void OnKicked()
    {
        ST.UIManager.ShowBasicPopUp(ST.Text("okay"), GuildController.Clan("success"), GuildController.Clan("kicked_member", MemberName));
        popUp.Close();
    }
}
