namespace Game;

/// <summary>Shows a mail. The player can claim its rewards, accept an invitation, or delete the mail.</summary>
public class MailDetailsUI : PanelWindow
{
    public MailLinkButton linkButtonPrefab = null!;
    public ItemContainer itemContainerPrefab = null!;
    public RectTransform rewardItemsContainer = null!;
    public RectTransform urlButtonContainer = null!;
    public Label titleText = null!;
    public Label bodyText = null!;
    public Label declineButtonText = null!;
    public Label claimButtonText = null!;
    public Image mailIconImage = null!;
    public Button claimButton = null!;
    public Button deleteButton = null!;
    private InboxMessageData mail = null!;

    protected override string? CloseSound => "ButtonNegative";

    protected override Pace Motion => Pace.Usual with { Remove = 0.21f };

    private static UIManager UI => ST.UIManager;

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    private bool IsInvitation => mail.MessageType == MailListItemUI.Invitation;

    protected override void Created()
    {
        base.Created();
        claimButton.Click.Add(OnClaim);
        deleteButton.Click.Add(OnDelete);
    }

    protected override void Activated() => MailClaims.Claimed.While(this, OnClaimed);

    public void OnOpen(InboxMessageData message)
    {
        mail = message;
        UpdateUI();
    }

    private void UpdateUI()
    {
        titleText.Text = $"{ST.Text("mailbox_from")}: {RichText.Literal(mail.SenderName)}\n{ST.Text("mailbox_title")}: {mail.Title}\n"
            + $"{ST.Text("mailbox_date")}: {MailListItemUI.DateOf(mail)}\n";
        // The server sends texts with tags on purpose. It has already removed any tags from player names.
        bodyText.Text = mail.Content;
        if (!mail.IsRead)
        {
            ST.GameplayManager.playerClientData.UnreadMailCount--;
            mail.IsRead = true;
            Server?.SendMailReadPacket(mail.Id);
        }
        claimButtonText.Text = ST.Text(IsInvitation ? "accept" : "claim");
        declineButtonText.Text = ST.Text(IsInvitation ? "decline" : "delete");
        ShowLoot();
        ShowLinks();
        UI.activeMailbox.OrNull()?.UpdateMailsExternally();
    }

    private void ShowLoot()
    {
        rewardItemsContainer.DestroyAllChildren();
        claimButton.Object.Active = IsInvitation || mail.Loot is not null;
        deleteButton.Object.Active = IsInvitation || mail.Loot is null;
        rewardItemsContainer.Object.Active = !IsInvitation && mail.Loot is not null;
        UI.SetSpriteAsync(mailIconImage, IsInvitation ? "ClanIcon" : mail.Loot is null ? "ClaimMailIcon" : "RewardMailIcon");
        if (IsInvitation || mail.Loot is not { } loot)
            return;
        foreach (var currency in loot.Currencies)
            Slot().SetData((CurrencyType)currency.CurrencyType, currency.CurrencyAmount);
        foreach (var data in loot.Items)
            if (data.ConsumableType is not null)
                Slot().SetData(ServerLoot.ToConsumable(data));
            else if (ServerLoot.ToItem(data) is { } item)
                Slot().SetData(item);
        if (loot.Xp > 0)
            Slot().SetData((int)loot.Xp, masteryXp: false);

        ItemContainer Slot() => itemContainerPrefab.Instantiate(rewardItemsContainer);
    }

    private void ShowLinks()
    {
        urlButtonContainer.DestroyAllChildren();
        urlButtonContainer.Object.Active = mail.ButtonData is { Count: > 0 };
        foreach (var link in mail.ButtonData ?? [])
            linkButtonPrefab.Instantiate(urlButtonContainer).SetData(link);
    }

    private void OnClaim()
    {
        claimButton.Transform.ClickEffect(0.9f);
        if (IsInvitation)
            Server?.Ask(
                this, server => server.SendAcceptGuildInvite(mail.GuildId ?? ""), OnJoined,
                static error => UI.ShowError(RichText.Literal(error.Message ?? ""), 450), ShowWaiting);
        else
            // After a refusal, reload the mails. If the answer to an earlier claim was lost, this grants its rewards.
            Server?.Ask(this, _ => MailClaims.Claim(mail), refused: static _ => UI.activeMailbox.OrNull()?.RequestMails(), showWaiting: ShowWaiting);
    }

    private void ShowWaiting(bool isWaiting) => claimButton.Interactable = deleteButton.Interactable = !isWaiting;

    private void OnClaimed(InboxMessageData claimed)
    {
        if (!ReferenceEquals(claimed, mail))
            return;
        ShowLoot();
        UI.SetSpriteAsync(mailIconImage, "DefaultMailIcon");
    }

    private void OnJoined()
    {
        Server?.SendDeleteMailPacket(mail.Id);
        OnDeleted();
    }

    private void OnDelete()
    {
        if (mail.Loot is null)
            Delete();
        else
            UI.ShowGenericPopUp(
                ST.Text("delete"), ST.Text("mail_has_unclaimed_rewards"),
                [new(ST.Text("cancel"), ButtonGenericTypes.Positive),
                    new(ST.Text("delete"), ButtonGenericTypes.Negative, Delete)], 400);
    }

    private void Delete()
    {
        deleteButton.Transform.ClickEffect(0.9f);
        Server?.Ask(this, server => server.SendDeleteMailPacket(mail.Id), OnDeleted, showWaiting: ShowWaiting);
    }

    private void OnDeleted()
    {
        UI.activeMailbox.OrNull()?.MailDeleted(mail);
        Close();
    }
}

/// <summary>Claims the rewards of mails. Each answer is handled once, even if the mail has been closed in the meantime.</summary>
internal static class MailClaims
{
    private static readonly Dictionary<string, InboxMessageData> pendingClaims = [];

    public static Event<InboxMessageData> Claimed = new();

    public static void Claim(InboxMessageData mail)
    {
        pendingClaims[mail.Id] = mail;
        ST.GameServerManager.OrNull()?.SendMailRewardClaimPacket(mail.Id);
    }

    public static void Receive(PickupInboxLootSuccessData answer)
    {
        if (!pendingClaims.Remove(answer.MessageId, out var mail))
            return;
        mail.Loot = null;
        ST.SaveManager.playerAccountData.takenLetters.Add(answer.MessageId);
        Grant(answer.Loot);
        ST.UIManager.activeMailbox.OrNull()?.UpdateMailsExternally();
        Claimed.Raise(mail);
    }

    /// <summary>Grants the rewards of a claim whose answer was lost. The server has already removed them from the mail.</summary>
    public static void GrantMissedRewards(InboxMessageData serverMail)
    {
        if (serverMail.Loot is null && pendingClaims.TryGetValue(serverMail.Id, out var mail) && mail.Loot is { } loot
            && !ST.SaveManager.playerAccountData.takenLetters.Contains(serverMail.Id))
            Receive(new() { MessageId = serverMail.Id, Loot = loot });
    }

    private static void Grant(LootData loot)
    {
        // Experience is only shown, not granted. The server doesn't send any at the moment.
        var rewards = new RewardCollection { xpReward = (int)(loot.Xp ?? 0) };
        foreach (var currency in loot.Currencies)
            rewards.Grant((CurrencyType)currency.CurrencyType, currency.CurrencyAmount);
        foreach (var data in loot.Items)
            if (data.ConsumableType is not null)
                rewards.Grant(ServerLoot.ToConsumable(data));
            else if (ServerLoot.ToItem(data) is { } item)
                rewards.Grant(item);
        ST.UIManager.RewardsClaimed(rewards);
        if (rewards.consumableItems is not null)
            ST.UIManager.CallAfter(ST.UIManager.RedirectToConsumableInventory, 0);
    }
}
