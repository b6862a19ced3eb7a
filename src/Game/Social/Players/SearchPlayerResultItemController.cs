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

    /// <summary>Whether the server has accepted a request from this row. If the player has clicked again in the meantime, the second one is refused.</summary>
    private bool isDone;

    private static GuildController Guild => ST.GameplayManager.guildController;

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
            applyButton.Rect.AnchoredPosition = applyButtonPositionOnApplicationView;
            applyButton.Rect.Size = applyButtonRectOnApplicationView;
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

    private void Invite() => SendInvitation(successKey: null);

    private void AcceptApplication() => SendInvitation("application_accepted", isApplication: true);

    private void RejectApplication() => Ask(server => server.SendRejectApplication(playerId), "application_rejected", isApplication: true);

    private void CancelInvitation() => Ask(server => server.SendCancelGuildInvite(playerId), "invite_cancelled");

    /// <summary>Invites the player. This also accepts an application.</summary>
    private void SendInvitation(string? successKey, bool isApplication = false) =>
        Ask(server => server.SendGuildInvite(playerId), successKey, isApplication);

    /// <param name="successKey">Key of the message after a success, or null if there is none.</param>
    private void Ask(Action<GameServerManager> send, string? successKey, bool isApplication = false)
    {
        // The list may replace this row before the answer arrives, for example after the answer to another request. Therefore the guild controller waits.
        var list = Transform.Parent;
        ST.GameServerManager.OrNull()?.Ask(Guild, send, OnSuccess, OnRefused, isWaiting => ShowInvited(isWaiting || isDone));

        void OnSuccess()
        {
            isDone = true;
            if (isApplication)
                Guild.GuildApplicationCountDrop();
            if (successKey is null)
                ShowInvited(true);
            else if (list.Alive())
            {
                ST.UIManager.ShowBasicPopUp(ST.Text("okay"), GuildController.Clan(successKey), GuildController.Clan(successKey + "_msg", name), 450);
                Object.OrNull()?.Destroy();
            }
        }

        void OnRefused(ErrorData error)
        {
            if (!isDone && list.Alive())
                ST.UIManager.ShowError(error.Message, 400);
        }
    }

    /// <summary>Shows whether the player has been invited. Rows of applications and of earlier invitations have no such text.</summary>
    private void ShowInvited(bool isInvited)
    {
        applyButton.Interactable = rejectButton.Interactable = !isInvited;
        applyButtonText.Text = isInvited ? ST.Text("invited") : GuildController.Clan("invite");
    }
}
