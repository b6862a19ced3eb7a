namespace Game;

/// <summary>Lists the player's mails, which are stored on the server.</summary>
public class MailboxUI : PanelWindow
{
    public MailListItemUI mailListItemPrefab = null!;
    public SceneObject mailDetailsPrefab = null!;
    public RectTransform mailListContainer = null!;
    public SceneObject loadingIcon = null!;
    public SceneObject emptyMailboxText = null!;

    /// <summary>One row for each mail, newest first.</summary>
    private readonly List<MailListItemUI> activeMailItems = [];

    protected override string? CloseSound => "ButtonNegative";

    protected override Pace Motion => Pace.Usual with { Darken = 0.3, Remove = 0.21f };

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    protected override void Activated()
    {
        Server?.OnInboxMessage.While(this, OnInboxMessage);
        // This handler never ends, because requested rewards may still arrive when the window is closed.
        Server?.OnPickupInboxLootDataSuccess += MailClaims.Receive;
    }

    protected override void Grow() => groupRect.Squash(0.05f, 0.12);

    protected override void Opening()
    {
        ST.AudioManager.PlaySound("MailboxOpen");
        emptyMailboxText.Active = false;
        loadingIcon.Active = true;
        RequestMails();
    }

    internal void RequestMails() => Server?.Ask<InboxMenuData>(this, static server => server.SendInboxMenuPacket(), OnInboxMenu);

    internal void OnInboxMenu(InboxMenuData data)
    {
        loadingIcon.Active = false;
        mailListContainer.DestroyAllChildren();
        activeMailItems.Clear();
        ST.SaveManager.playerAccountData.takenLetters.RemoveAll(id => data.Messages.All(message => message.Id != id));
        foreach (var message in data.Messages)
        {
            MailClaims.GrantMissedRewards(message);
            Add(message);
        }
        Order();
        // Mails that arrived while the world was loading haven't been counted yet.
        ST.GameplayManager.playerClientData.UnreadMailCount = data.Messages.Count(static message => !message.IsRead);
    }

    private void OnInboxMessage(InboxMessageData message)
    {
        Add(message);
        Order();
    }

    private void Add(InboxMessageData message)
    {
        var row = mailListItemPrefab.Instantiate(mailListContainer);
        row.Setup(message);
        row.selfButton.Click.Add(() => OpenMail(message));
        activeMailItems.Add(row);
    }

    private void Order()
    {
        activeMailItems.Sort(static (a, b) => b.mail!.Date.CompareTo(a.mail!.Date));
        foreach (var row in activeMailItems)
            row.Transform.SetAsLastSibling();
        emptyMailboxText.Active = activeMailItems.Count == 0;
    }

    /// <summary>Refreshes all mails in the list.</summary>
    public void UpdateMailsExternally()
    {
        foreach (var row in activeMailItems)
            row.UpdateSelf();
        emptyMailboxText.Active = activeMailItems.Count == 0;
    }

    public void OpenMail(InboxMessageData message)
    {
        mailDetailsPrefab.Instantiate(Transform).Get<MailDetailsUI>()!.OnOpen(message);
        ST.AudioManager.PlaySound("MailOpen");
    }

    public void MailDeleted(InboxMessageData mail)
    {
        if (activeMailItems.FindLast(row => row.mail!.Id == mail.Id) is { } deletedRow)
        {
            activeMailItems.Remove(deletedRow);
            deletedRow.Object.Destroy();
        }
        ST.AudioManager.PlaySound("MailDelete");
        UpdateMailsExternally();
    }
}
