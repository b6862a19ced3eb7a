using System.Collections;

namespace Game;

/// <summary>What only the game server knows of this player: guild, linked chat account, unread mail, tester flag.</summary>
public partial class PlayerClientData
{
    private string? playerDiscordId;
    private int unreadMailCount;
    private bool isServerTester;

    public event Action<string?>? OnPlayerDiscordIdChanged;
    public event Action<int>? OnUnreadMailCountChanged;

    /// <summary>The last status; the guild's screens read and replace its guild.</summary>
    public PlayerStatusData? playerStatusData { get; set; }

    /// <summary>Null while no account is linked.</summary>
    public string? PlayerDiscordId
    {
        get => playerDiscordId;
        set
        {
            if (playerDiscordId == value)
                return;
            playerDiscordId = value;
            OnPlayerDiscordIdChanged?.Invoke(value);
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
            OnUnreadMailCountChanged?.Invoke(value);
        }
    }

    public bool IsServerTester() => isServerTester;

    /// <summary>Takes over the status of the login and listens from here on, for the rest of the run.</summary>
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
        ST.GameplayManager.Run(TellOfMail());
        ST.GameplayManager.guildController.OnGuildDataUpdateHandler();
        server.InitialPlayerStatus = null;
    }

    /// <summary>A later login of the same run.</summary>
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

    /// <summary>Start screen and mirror hide the news.</summary>
    private IEnumerator TellOfMail()
    {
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
