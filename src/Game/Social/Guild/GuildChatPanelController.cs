using System.Numerics;

namespace Game;

/// <summary>Shows the guild chat and lets the player write messages.</summary>
public class GuildChatPanelController : Component
{
    private const float footerDefaultHeight = 350, footerInputFocusedHeight = 875;
    private const double AnimationSeconds = 0.2;

    public ChatLinkItemsPopUpController linkItemsPopUpPrefab = null!;
    public GuildChatMessageController ownMessagePrefab = null!;
    public GuildChatMessageController memberMessagePrefab = null!;
    public ScrollView chatScrollRect = null!;
    public RectTransform chatRect = null!;
    public RectTransform chatContent = null!;
    public RectTransform footerRect = null!;
    public TextInput messageInputField = null!;
    public Button sendButton = null!;
    public Button bagButton = null!;
    public SceneObject nothingSaid = null!;

    [NotAuthored] public bool typingMessageMode;

    private readonly HashSet<string> showingMessageIds = [];
    private Vector2 cachedChatContentPosition;

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    private static GuildController Guild => ST.GameplayManager.guildController;

    protected override void Created()
    {
        cachedChatContentPosition = chatRect.AnchoredPosition;
        sendButton.Click.Add(OnSendButtonClicked);
        bagButton.Click.Add(OnBagButtonClicked);
        messageInputField.Submitted.Add(_ => SendChatMessage(endTypingMode: false));
        messageInputField.FocusGained.Add(() => TypingMessageMode(true));
        messageInputField.FocusLost.Add(_ => TypingMessageMode(false));
        messageInputField.Changed.Add(_ => TypingMessageMode(true));
    }

    protected override void Activated()
    {
        Server?.OnPlayerStatus.While(this, OnPlayerStatus);
        Guild.OnNewGuildMessage.While(this, OnGuildChatMessageRelay);
        Guild.inChatMenu = true;
    }

    protected override void Deactivated() => Guild.inChatMenu = false;

    protected override void FirstFrame()
    {
        FetchOldMessages();
        ScrollToBottom(isInstant: true);
    }

    public void FetchOldMessages()
    {
        foreach (var message in Guild.GetPlayerGuildData()?.GuildLastChatMessages ?? [])
            Add(message);
        ScrollToBottom(isInstant: false);
    }

    public void OnGuildChatMessageRelay(GuildChatMessageRelayData data)
    {
        if (Add(data))
            ScrollToBottom(isInstant: false);
    }

    public void OnPlayerStatus(PlayerStatusData data) => FetchOldMessages();

    public void OnSendButtonClicked() => SendChatMessage(endTypingMode: true);

    public void SendChatMessage(bool endTypingMode)
    {
        string text = messageInputField.Text;
        messageInputField.SetSilently("");
        if (endTypingMode)
        {
            messageInputField.Unfocus();
            TypingMessageMode(false);
        }
        else
            messageInputField.Focus();
        if (text.Length == 0)
            return;
        Server?.SendGuildChatMessage(text, items: null);
        ScrollToBottom(isInstant: false);
    }

    /// <summary>Makes space for a phone's on-screen keyboard while the player is typing.</summary>
    public void TypingMessageMode(bool active)
    {
        if (active == typingMessageMode)
            return;
        typingMessageMode = active;
        if (Device.Kind == DeviceKind.Desktop)
            return;
        Tweens.Stop(footerRect);
        footerRect.TweenSize(footerRect.Size with { Y = active ? footerInputFocusedHeight : footerDefaultHeight }, AnimationSeconds);
        if (chatContent.Height <= chatRect.Height - 200)
            return;
        Tweens.Stop(chatRect);
        chatRect.TweenAnchoredY(cachedChatContentPosition.Y + (active ? footerInputFocusedHeight - footerDefaultHeight : 0), AnimationSeconds);
    }

    public void ScrollToBottom(bool isInstant)
    {
        Tweens.Stop(chatScrollRect);
        if (isInstant)
        {
            chatContent.LayoutNow();
            chatScrollRect.VerticalPosition = 0;
        }
        else
            chatScrollRect.TweenScroll(default, AnimationSeconds);
    }

    public void OnBagButtonClicked() =>
        linkItemsPopUpPrefab.Instantiate(ST.UIManager.activeGuildMenu!.frontOfFooter).chatPanelController = this;

    public void LinkItems(List<QVInventory.QVItemData> selectedItems)
    {
        if (selectedItems.Count == 0)
            return;
        Server?.SendGuildChatMessage(message: null,
        [
            .. selectedItems.Select(static item => new ItemData
            {
                ItemId = (uint)(int)item.itemId, ItemGrade = item.itemGrade, UpgradeLevel = (uint)(int)item.upgradeLevel,
                ItemRefinementQuality = item.itemRefinementQuality, RankRoll = item.rankRoll,
            }),
        ]);
        ScrollToBottom(isInstant: false);
    }

    /// <summary>Adds a message. Returns false if it is already shown.</summary>
    private bool Add(GuildChatMessageRelayData message)
    {
        if (!showingMessageIds.Add(message.id))
            return false;
        (message.SenderId == GuildController.OwnId ? ownMessagePrefab : memberMessagePrefab).Instantiate(chatContent).SetMessageData(message);
        nothingSaid.Active = false;
        return true;
    }
}
