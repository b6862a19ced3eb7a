using System.Numerics;

namespace Game;

/// <summary>Shows a player who was found, has applied to the guild, or was invited.</summary>
public class SearchPlayerResultItemController : Component
{
    public Button inspectButton = null!;
    public Button applyButton = null!;
    public Button rejectButton = null!;
    public Label playerNameText = null!;
    public Label playerLevelText = null!;
    public Label playerOnlineText = null!;
    public Label applyButtonText = null!;
    public Image applyButtonIcon = null!;
    public Image playerAvatarImage = null!;

    /// <summary>Position and size of the button that accepts an application. The button that rejects it is next to it.</summary>
    public Vector2 applyButtonPositionOnApplicationView = new(-95.4f, 8.3f);
    public Vector2 applyButtonRectOnApplicationView = new(153, 211.44f);

    /// <summary>Distance that the remaining buttons move if there is no accept button.</summary>
    private const float ShiftWithoutAccept = 75;

    [NotAuthored] public string playerId = "";

    private string name = "";

    private static GameServerManager? Server => ST.GameServerManager;

    private static GuildController Guild => ST.GameplayManager.guildController;

    protected override void Deactivated() => Unsubscribe();

    public void SetPlayerData(PublicPlayerDataSmall playerData, SearchController.SearchType searchType)
    {
        playerId = playerData.PlayerId;
        name = RichText.Literal(playerData.PlayerName);
        playerNameText.Text = name;
        playerLevelText.Text = ST.Text("level_x", playerData.PlayerLevel);
        playerOnlineText.Text = GuildMemberListItemController.GetOnlineText(playerData.IsOnline, playerData.LastLoginDate);
        playerAvatarImage.Sprite = ST.UIManager.GetAvatarSprite((int)playerData.PlayerAvatarIndex);
        inspectButton.Click.Clear();
        inspectButton.Click.Add(() => ST.UIManager.OpenPlayerInspect(playerId));
        applyButton.Click.Clear();
        rejectButton.Click.Clear();
        bool isApplication = searchType == SearchController.SearchType.ApplicationsResults, isInvited = searchType == SearchController.SearchType.PendingInvite;
        applyButton.Object.Active = !isInvited;
        rejectButton.Object.Active = isApplication || isInvited;
        applyButtonIcon.Object.Active = isApplication;
        applyButtonText.Object.Active = !isApplication;
        if (isApplication)
        {
            (applyButton.Rect.AnchoredPosition, applyButton.Rect.Size) = (applyButtonPositionOnApplicationView, applyButtonRectOnApplicationView);
            applyButton.Click.Add(AcceptApplication);
            rejectButton.Click.Add(RejectApplication);
        }
        else if (isInvited)
        {
            rejectButton.Rect.AnchoredPosition += new Vector2(ShiftWithoutAccept, 0);
            inspectButton.Rect.AnchoredPosition += new Vector2(ShiftWithoutAccept, 0);
            rejectButton.Click.Add(CancelInvitation);
        }
        else
            ShowInvitation(playerData);
    }

    private void ShowInvitation(PublicPlayerDataSmall player)
    {
        bool isMember = Guild.IsMemberExists(playerId), isElsewhere = !string.IsNullOrEmpty(player.Guild?.GuildId);
        applyButtonText.Text = isMember ? GuildController.Clan("already_a_member")
            : isElsewhere ? GuildController.Clan("already_in_a_clan") : GuildController.Clan("invite");
        applyButton.Interactable = !isMember && !isElsewhere;
        applyButton.Click.Add(Invite);
    }

    private void Invite()
    {
        Server?.OnGuildInviteSuccess += Unsubscribe;
        Server?.OnError += OnError;
        Server?.SendGuildInvite(playerId);
        applyButton.Interactable = false;
        applyButtonText.Text = ST.Text("invited");
    }

    private void AcceptApplication()
    {
        applyButton.Interactable = rejectButton.Interactable = false;
        Server?.OnGuildInviteSuccess += OnAccepted;
        Server?.OnError += OnError;
        Server?.SendGuildInvite(playerId);
    }

    private void RejectApplication()
    {
        applyButton.Interactable = rejectButton.Interactable = false;
        Server?.OnRejectGuildJoinRequestSuccess += OnRejected;
        Server?.OnError += OnError;
        Server?.SendRejectApplication(playerId);
    }

    private void CancelInvitation()
    {
        rejectButton.Interactable = false;
        Server?.OnCancelGuildInviteSuccess += OnCancelled;
        Server?.OnError += OnError;
        Server?.SendCancelGuildInvite(playerId);
    }

    private void OnAccepted() => Finish("application_accepted", true);

    private void OnRejected() => Finish("application_rejected", true);

    private void OnCancelled() => Finish("invite_cancelled", false);

    private void Finish(string key, bool wasApplication)
    {
        Unsubscribe();
        ST.UIManager.ShowBasicPopUp(ST.Text("okay"), GuildController.Clan(key), GuildController.Clan(key + "_msg", name), 450);
        if (wasApplication)
            Guild.GuildApplicationCountDrop();
        Object.Destroy();
    }

    private void OnError(ErrorData data)
    {
        if (data.Code is not (ErrorPacketCode.GuildInviteError or ErrorPacketCode.RejectGuildJoinRequestError or ErrorPacketCode.CancelGuildInviteError))
            return;
        Unsubscribe();
        ST.UIManager.ShowError(data.Message, 400);
        applyButton.Interactable = rejectButton.Interactable = true;
        applyButtonText.Text = GuildController.Clan("invite");
    }

    private void Unsubscribe()
    {
        Server?.OnError -= OnError;
        Server?.OnGuildInviteSuccess -= Unsubscribe;
        Server?.OnGuildInviteSuccess -= OnAccepted;
        Server?.OnRejectGuildJoinRequestSuccess -= OnRejected;
        Server?.OnCancelGuildInviteSuccess -= OnCancelled;
    }
}
