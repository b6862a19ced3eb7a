namespace Game;

/// <summary>Shows a mail in the list.</summary>
public class MailListItemUI : Component
{
    internal const string Invitation = "GuildInvite";
    public Label titleText = null!;
    public Label receivedDateText = null!;
    public Label senderNameText = null!;
    public Image mailIconImage = null!;
    public Button selfButton = null!;
    public SceneObject redDot = null!;
    [NotAuthored] public InboxMessageData? mail;

    public void Setup(InboxMessageData m)
    {
        mail = m;
        titleText.Text = m.Title;
        senderNameText.Text = RichText.Literal(m.SenderName);
        receivedDateText.Text = DateOf(m);
        redDot.Active = !m.IsRead;
        if (m.MessageType == "PlainMessage")
            ST.UIManager.SetSpriteAsync(mailIconImage, m.Loot is null ? "DefaultMailIcon" : "RewardMailIcon");
        else if (m.MessageType == Invitation)
            ST.UIManager.SetSpriteAsync(mailIconImage, "ClanIcon");
    }

    public void UpdateSelf()
    {
        if (mail is not null)
            Setup(mail);
    }

    internal static string DateOf(InboxMessageData m) => m.Date.ToLocalTime().ToString("dd MMMM yyyy HH:mm", System.Globalization.CultureInfo.InvariantCulture);
}
