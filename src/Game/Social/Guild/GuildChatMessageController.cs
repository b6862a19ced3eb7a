using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Shows a chat message in a bubble.</summary>
public class GuildChatMessageController : Component
{
    private const float maxTextWidth = 400;
    private const float Padding = 30;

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

    /// <summary>Whether this is the template for the player's own messages, which are on the right.</summary>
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
            ST.UIManager.BubbleNotification(playerMessageText.Transform, ST.Text("copied"), 2, offset: new(0, 90, 0));
        });
        float width = MathF.Min(playerMessageText.PreferredWidth, maxTextWidth), height = playerMessageText.HeightFor(maxTextWidth);
        // Shrink the label to its text. Otherwise the player's own messages would start too far to the left.
        playerMessageText.Rect.Size = new(MathF.Ceiling(width), height);
        Fit(width + Padding, height + Padding);
    }

    private void ShowItems(List<ItemData> items)
    {
        foreach (var data in items)
        {
            if (data.ExpirationDate is not null || data.IsTest || ServerLoot.ToItem(data) is not { } item)
                continue;
            var slot = itemContainerPrefab.Instantiate(itemContainerGrid);
            slot.SetData(item);
            slot.RemoveSubscriptions();
        }
    }

    private IEnumerator AutoMatchBubbleToItems()
    {
        yield return Wait.EndOfFrame;
        float scale = itemContainerGrid.LocalScale.X;
        itemContainerGrid.AnchoredPosition += new Vector2(myMessage ? 5 : -5, 10);
        Fit(itemContainerGrid.Width * scale + Padding, itemContainerGrid.Height * scale + Padding, 15);
    }

    /// <summary>Fits the bubble to its content and the date below it.</summary>
    private void Fit(float width, float height, float extraWidth = 0)
    {
        if (width < DateWidth + 10)
            width = DateWidth + 50;
        messageBubbleRect.Size = new(width + extraWidth, height + messageDateText.Rect.Height);
        messageRect.Height = messageBubbleRect.Height + playerNameText.Rect.Height + 10;
    }
}
