using System.Collections;
using System.Numerics;
using Protocol;

namespace Game;

/// <summary>What the members say to each other.</summary>
public partial class GuildChatPanelController : Component
{
    private const float footerDefaultHeight = 350, footerInputFocusedHeight = 875;
    private const double Seconds = 0.2;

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

    private static GameServerManager? Server => ST.GameServerManager;

    private static GuildController Guild => ST.GameplayManager.guildController;

    protected override void Created()
    {
        cachedChatContentPosition = chatRect.AnchoredPosition;
        sendButton.Click.Add(OnSendButtonClicked);
        bagButton.Click.Add(OnBagButtonClicked);
        messageInputField.Submitted.Add(_ => SendChatMessage(false));
        messageInputField.FocusGained.Add(() => TypingMessageMode(true));
        messageInputField.FocusLost.Add(_ => TypingMessageMode(false));
        messageInputField.Changed.Add(_ => TypingMessageMode(true));
    }

    protected override void Activated()
    {
        Server?.OnPlayerStatus += OnPlayerStatus;
        Guild.OnNewGuildMessage += OnGuildChatMessageRelay;
        Guild.inChatMenu = true;
    }

    protected override void Deactivated()
    {
        Guild.inChatMenu = false;
        Server?.OnPlayerStatus -= OnPlayerStatus;
        Guild.OnNewGuildMessage -= OnGuildChatMessageRelay;
    }

    protected override void Started()
    {
        FetchOldMessages();
        ScrollToBottom(true);
    }

    public void FetchOldMessages()
    {
        foreach (var message in Guild.GetPlayerGuildData()?.GuildLastChatMessages ?? [])
            Add(message);
        ScrollToBottom(false);
    }

    public void OnGuildChatMessageRelay(GuildChatMessageRelayData data)
    {
        if (Add(data))
            ScrollToBottom(false);
    }

    public void OnPlayerStatus(PlayerStatusData data) => FetchOldMessages();

    public void OnSendButtonClicked() => SendChatMessage(true);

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
        Server?.SendGuildChatMessage(text, null);
        ScrollToBottom(false);
    }

    /// <summary>Room for the keyboard of a phone; a desktop has its own.</summary>
    public void TypingMessageMode(bool active)
    {
        if (active == typingMessageMode)
            return;
        typingMessageMode = active;
        if (Device.Kind == DeviceKind.Desktop)
            return;
        Tweens.Stop(footerRect);
        footerRect.TweenSize(footerRect.Size with { Y = active ? footerInputFocusedHeight : footerDefaultHeight }, Seconds);
        if (chatContent.Height <= chatRect.Height - 200)
            return;
        Tweens.Stop(chatRect);
        chatRect.TweenAnchoredY(cachedChatContentPosition.Y + (active ? footerInputFocusedHeight - footerDefaultHeight : 0), Seconds);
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
            chatScrollRect.TweenScroll(default, Seconds);
    }

    public void OnBagButtonClicked() =>
        linkItemsPopUpPrefab.Instantiate(ST.UIManager.activeGuildMenu!.frontOfFooter).chatPanelController = this;

    public void LinkItems(List<QVInventory.QVItemData> selectedItems)
    {
        if (selectedItems.Count == 0)
            return;
        Server?.SendGuildChatMessage(null,
        [
            .. selectedItems.Select(static item => new ItemData
            {
                ItemId = (uint)(int)item.itemId, ItemGrade = item.itemGrade, UpgradeLevel = (uint)(int)item.upgradeLevel,
                ItemRefinementQuality = item.itemRefinementQuality, RankRoll = item.rankRoll,
            }),
        ]);
        ScrollToBottom(false);
    }

    /// <summary>False for what is shown already.</summary>
    private bool Add(GuildChatMessageRelayData message)
    {
        if (!showingMessageIds.Add(message.id))
            return false;
        (message.SenderId == GuildController.OwnId ? ownMessagePrefab : memberMessagePrefab).Instantiate(chatContent).SetMessageData(message);
        nothingSaid.Active = false;
        return true;
    }
}

/// <summary>One message in its bubble.</summary>
public partial class GuildChatMessageController : Component
{
    private const float maxTextWidth = 400;
    private const float Border = 30;

    public Label playerNameText = null!;
    public Label playerMessageText = null!;
    public Label messageDateText = null!;
    public RectTransform messageBubbleRect = null!;
    public RectTransform messageRect = null!;
    public RectTransform itemContainerGrid = null!;
    public Image playerAvatarImage = null!;
    public Image leaderIcon = null!;
    public Image officerIcon = null!;
    public Button inspectButton = null!;
    public Button copyToClipboardButton = null!;
    public ItemContainer itemContainerPrefab = null!;

    /// <summary>It stands at the right.</summary>
    public bool myMessage;

    [NotAuthored] public string playerId = "";

    private float DateWidth => messageDateText.PreferredWidth;

    public void SetMessageData(GuildChatMessageRelayData data)
    {
        var guild = ST.GameplayManager.guildController;
        playerId = data.SenderId;
        if (guild.GetGuildMemberData(playerId) is not { } sender)
        {
            Object.Destroy();
            return;
        }
        officerIcon.Object.Active = sender.Guild?.GuildRank == PlayerGuildRank.Officer;
        leaderIcon.Object.Active = playerId == guild.GetGuildMasterId();
        playerNameText.Text = RichText.Literal(sender.PlayerName);
        playerAvatarImage.Sprite = ST.UIManager.GetAvatarSprite((int)sender.PlayerAvatarIndex);
        messageDateText.Text = data.Date.ToLocalTime().ToString("dd MMMM yyyy HH:mm", System.Globalization.CultureInfo.InvariantCulture);
        inspectButton.Click.Clear();
        inspectButton.Click.Add(() => ST.UIManager.OpenPlayerInspect(playerId));
        copyToClipboardButton.Click.Clear();
        bool hasItems = data.Items is { Count: > 0 };
        itemContainerGrid.Object.Active = hasItems;
        playerMessageText.Object.Active = !hasItems;
        if (hasItems)
        {
            ShowItems(data.Items!);
            Run(AutoMatchBubbleToItems());
            return;
        }
        string text = data.Message ?? "";
        playerMessageText.Text = RichText.Literal(text);
        copyToClipboardButton.Click.Add(() =>
        {
            Device.Clipboard = text;
            ST.UIManager.BubbleNotification(
                playerMessageText.Transform, ST.Text("copied"), 2, targetType: TutorialTargetType.RectTransformSSOverlay, offset: new(0, 90, 0));
        });
        float width = MathF.Min(playerMessageText.PreferredWidth, maxTextWidth), height = playerMessageText.HeightFor(maxTextWidth);
        // As wide as what it says, so that lines begin below each other also at the right side.
        playerMessageText.Rect.Size = new(MathF.Ceiling(width), height);
        Fit(width + Border, height + Border);
    }

    private void ShowItems(List<ItemData> items)
    {
        foreach (var sent in items)
        {
            if (sent.ExpirationDate is not null || sent.IsTest || ServerLoot.ToItem(sent) is not { } item)
                continue;
            var slot = itemContainerPrefab.Instantiate(itemContainerGrid);
            slot.SetData(item);
            slot.RemoveSubscriptions();
            slot.OverrideRedBadge(false);
        }
    }

    private IEnumerator AutoMatchBubbleToItems()
    {
        yield return Wait.EndOfFrame;
        float scale = itemContainerGrid.LocalScale.X;
        itemContainerGrid.AnchoredPosition += new Vector2(myMessage ? 5 : -5, 10);
        Fit(itemContainerGrid.Width * scale + Border, itemContainerGrid.Height * scale + Border, 15);
    }

    /// <summary>The bubble holds what is said and, below it, when.</summary>
    private void Fit(float width, float height, float room = 0)
    {
        if (width < DateWidth + 10)
            width = DateWidth + 50;
        messageBubbleRect.Size = new(width + room, height + messageDateText.Rect.Height);
        messageRect.Height = messageBubbleRect.Height + playerNameText.Rect.Height + 10;
    }
}

/// <summary>Chooses items to show to the guild.</summary>
public partial class ChatLinkItemsPopUpController : Component
{
    private const int maxItems = 15;

    public GenericPopUpBehaviour popUp = null!;
    public RectTransform itemsGrid = null!;
    public Button linkButton = null!;
    public ItemContainer itemContainerPrefab = null!;
    public SceneObject emptyText = null!;

    [NotAuthored] public GuildChatPanelController chatPanelController = null!;

    private readonly List<QVInventory.QVItemData> selectedItems = [];

    protected override void Created() => linkButton.Click.Add(OnLinkButtonClicked);

    protected override void Started()
    {
        foreach (var item in ST.GameplayManager.player.inventory.GetInventory())
        {
            if (item is null || item.isTestItem || item.expirationDate is not null)
                continue;
            var slot = itemContainerPrefab.Instantiate(itemsGrid);
            slot.SetData(item);
            slot.RemoveSubscriptions();
            slot.OverrideRedBadge(false);
            slot.RemoveOnClick();
            slot.GetButton().Click.Add(() => OnItemClicked(slot));
            emptyText.Active = false;
        }
    }

    public void OnItemClicked(ItemContainer itemContainer)
    {
        if (itemContainer.itemData is not { } item)
            return;
        if (selectedItems.Remove(item))
            itemContainer.SelectedForInteraction(false);
        else if (selectedItems.Count >= maxItems)
            ST.UIManager.ShowBasicPopUp(ST.Text("okay"), ST.Text("error"), $"You can only link up to {maxItems} items at a time.");
        else
        {
            selectedItems.Add(item);
            itemContainer.SelectedForInteraction(true);
        }
    }

    public void OnLinkButtonClicked()
    {
        chatPanelController.LinkItems(selectedItems);
        popUp.Close();
    }
}
