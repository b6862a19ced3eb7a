namespace Game;

/// <summary>The mail that the server keeps for the player.</summary>
public partial class MailboxUI : PanelWindow
{
    public MailListItemUI mailListItemPrefab = null!;
    public SceneObject mailDetailsPrefab = null!;
    public RectTransform mailListContainer = null!;
    public SceneObject loadingIcon = null!;
    public SceneObject emptyMailboxText = null!;

    /// <summary>The newest first.</summary>
    private readonly List<MailListItemUI> activeMailItems = [];

    protected override string? CloseSound => "ButtonNegative";

    protected override Pace Motion => Pace.Usual with { Darken = 0.3, Gone = 0.21f };

    private static GameServerManager? Server => ST.GameServerManager;

    protected override void Activated()
    {
        Server?.OnInboxMessage += OnInboxMessage;
        // It listens on when the window has gone: what was asked for is still to come.
        Server?.OnPickupInboxLootDataSuccess -= MailClaims.Receive;
        Server?.OnPickupInboxLootDataSuccess += MailClaims.Receive;
    }

    protected override void Deactivated()
    {
        Server?.OnInboxMessage -= OnInboxMessage;
        Server?.OnInboxMenu -= OnInboxMenu;
    }

    protected override void Grow() => groupRect.Squash(0.05f, 0.12, IgnoreTimeScale);

    protected override void Opening()
    {
        ST.AudioManager.PlaySound("MailboxOpen");
        emptyMailboxText.Active = false;
        loadingIcon.Active = true;
        AskForLetters();
    }

    internal void AskForLetters()
    {
        Server?.OnInboxMenu -= OnInboxMenu;
        Server?.OnInboxMenu += OnInboxMenu;
        Server?.SendInboxMenuPacket();
    }

    internal void OnInboxMenu(InboxMenuData data)
    {
        Server?.OnInboxMenu -= OnInboxMenu;
        loadingIcon.Active = false;
        mailListContainer.DestroyAllChildren();
        activeMailItems.Clear();
        ST.SaveManager.playerAccountData.takenLetters.RemoveAll(id => data.Messages.All(message => message.Id != id));
        foreach (var message in data.Messages)
        {
            MailClaims.MakeUpFor(message);
            Add(message);
        }
        Order();
        // Letters that came while the world was loading have not been counted.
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

    /// <summary>Shows what has changed about the mails.</summary>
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
        if (activeMailItems.FindLast(row => row.mail!.Id == mail.Id) is { } gone)
        {
            activeMailItems.Remove(gone);
            gone.Object.Destroy();
        }
        ST.AudioManager.PlaySound("MailDelete");
        UpdateMailsExternally();
    }
}
