using System.Collections;

namespace Game;

/// <summary>Data about the player that comes from the game server and isn't in the save, for example the guild and the number of unread letters.</summary>
public class PlayerClientData
{
    private string? playerDiscordId;
    private int unreadMailCount;
    private bool isServerTester;

    public Event<string?> OnPlayerDiscordIdChanged = new();
    public Event<int> OnUnreadMailCountChanged = new();

    /// <summary>Last status from the server. <see cref="GuildController"/> reads its guild and also changes it.</summary>
    public PlayerStatusData? playerStatusData { get; set; }

    /// <summary>Id of the linked Discord account, or null if there is none.</summary>
    public string? PlayerDiscordId
    {
        get => playerDiscordId;
        set
        {
            if (playerDiscordId == value)
                return;
            playerDiscordId = value;
            OnPlayerDiscordIdChanged.Raise(value);
        }
    }

    public int UnreadMailCount
    {
        get => unreadMailCount;
        set
        {
            if (unreadMailCount == value)
                return;
            unreadMailCount = value;
            OnUnreadMailCountChanged.Raise(value);
        }
    }

    public bool IsServerTester() => isServerTester;

    /// <summary>Takes over the status from the first login and subscribes to the server's messages. Call this only once.</summary>
    public void Initialize()
    {
        SetPlayerStatusData();
        var server = ST.GameServerManager!;
        server.OnLoginSuccess += OnLoginSuccess;
        server.OnInboxMessage += OnMessageReceive;
        server.OnUpdateDiscordId += OnUpdateDiscordId;
        server.OnPlayerStatus += OnPlayerStatus;
        server.OnIngameMessage += OnIngameMessageReceive;
    }

    public void SetPlayerStatusData()
    {
        var server = ST.GameServerManager!;
        playerStatusData = server.InitialPlayerStatus;
        playerDiscordId = playerStatusData?.DiscordId;
        unreadMailCount = (int)(playerStatusData?.UnreadInboxMessageCount ?? 0);
        ST.GameplayManager.Run(ShowUnreadMail());
        ST.GameplayManager.guildController.OnGuildDataUpdateHandler();
        server.InitialPlayerStatus = null;
    }

    /// <summary>Called when the game has logged in again after a lost connection. The first login takes place before <see cref="Initialize"/>.</summary>
    public void OnLoginSuccess(LoginSuccessData successData)
    {
        NotifyOfUnreadMail((int)successData.PlayerStatus.UnreadInboxMessageCount);
        OnPlayerStatus(successData.PlayerStatus);
    }

    public void OnPlayerStatus(PlayerStatusData data)
    {
        var guildBefore = playerStatusData?.Guild;
        playerStatusData = data;
        ST.GameplayManager.guildController.OnStatusReplaced(guildBefore);
        PlayerDiscordId = data.DiscordId;
        UnreadMailCount = (int)data.UnreadInboxMessageCount;
        isServerTester = data.ServerTester;
    }

    public void OnUpdateDiscordId(UpdateDiscordIdData data) => PlayerDiscordId = data.DiscordId;

    public void OnMessageReceive(InboxMessageData messageData)
    {
        Notify(ST.Text("new_mail") + ": " + messageData.Title);
        UnreadMailCount++;
    }

    public void OnIngameMessageReceive(IngameMessageData data) =>
        Notify(string.IsNullOrEmpty(data.SenderName) ? data.Message : $"<b>{data.SenderName}:</b> {data.Message}");

    private IEnumerator ShowUnreadMail()
    {
        // Wait until notifications are visible, because the start menu and the customization hide them.
        yield return Wait.Seconds(1.5);
        yield return Wait.Until(static () => ST.UIManager.notificationCanvasGroup.Alpha > 0);
        NotifyOfUnreadMail(unreadMailCount);
    }

    private static void NotifyOfUnreadMail(int count)
    {
        if (count > 0)
            Notify(ST.Text("unread_mail", count));
    }

    private static void Notify(string message) => ST.UIManager.AddNotification(message, NotificationType.System);
}
