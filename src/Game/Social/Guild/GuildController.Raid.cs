using System.Numerics;

namespace Game;

// Everything about the guild's raid except the fight: information from the server, starting, joining, and the list of participants.
public partial class GuildController
{
    /// <summary>The latest information about the guild's raid.</summary>
    [NotAuthored] public GuildRaidInfoData activeGuildRaidInfo = new();

    /// <summary>Seconds from the start of the countdown to the end of the fight.</summary>
    [NotAuthored] public int RaidDuration = 63;

    /// <summary>Whether the game is waiting for the server to start a raid.</summary>
    private bool startingGuildRaid;

    /// <summary>Whether the player is in the raid, or waiting for the server's permission to enter it.</summary>
    private bool attemptingToJoinRaid;

    public Event OnGuildRaidInfoReceived = new();

    /// <summary>Raised when a member has started a raid.</summary>
    public Event OnGuildRaidStartSuccessReceived = new();

    public Event OnGuildRaidJoinSuccessReceived = new();

    public GuildRaidInfoData GetActiveRaidInfo() => activeGuildRaidInfo;

    public GuildRaidStatus? GetActiveRaidStatus() => activeGuildRaidInfo.RaidStatus;

    public static Vector3 PlayerPosToVector3(PlayerPosition position) => new(position.X, position.Y, position.Z);

    /// <param name="showWaiting">See <see cref="GameServerManager.Ask"/>. Not called if the game is already waiting.</param>
    public void StartGuildRaid(uint level, Action<bool>? showWaiting = null)
    {
        if (startingGuildRaid)
            return;
        Server.Ask(
            this, server => server.SendStartGuildRaid(level), refused: OnRefused, showWaiting: isWaiting =>
            {
                startingGuildRaid = isWaiting;
                showWaiting?.Invoke(isWaiting);
            });

        void OnRefused(ErrorData error)
        {
            // If the server is slow, the player may have asked twice. The second request is refused because the first one has started the raid.
            if (activeGuildRaidInfo.IsRaidExistOrExpired)
                ShowError("start_raid_failed", error.Message);
        }
    }

    /// <param name="showWaiting">See <see cref="GameServerManager.Ask"/>. Not called if the hero can't join now.</param>
    public void JoinGuildRaidServer(Action<bool>? showWaiting = null)
    {
        if (attemptingToJoinRaid || Hub.player.IsDead || RaidToEnter() is not { } raid)
            return;
        var request = new JoinGuildRaidData
        {
            RaidId = raid.Id,
            MaxHp = (uint)Hub.player.stats.GetActualStatCapped(Stat.MaxHp),
            Position = ToPlayerPosition(GameProgressConfig.GuildSettings.BossCalculator.GetPlayerSpawnPos),
        };
        Server.Ask(
            this, server => server.SendJoinGuildRaid(request), refused: OnRefused, showWaiting: isWaiting =>
            {
                attemptingToJoinRaid = isWaiting;
                showWaiting?.Invoke(isWaiting);
            });

        static void OnRefused(ErrorData error)
        {
            // The same applies here: the first request may have started the fight.
            if (Hub.gameMode != GameMode.ClanRaid)
                ShowError("join_raid_failed", error.Message);
        }
    }

    private static PlayerPosition ToPlayerPosition(Vector3 position) => new() { X = position.X, Y = position.Y, Z = position.Z };

    private void SubscribeToRaid(GameServerManager server)
    {
        server.OnGuildRaidStarted += OnGuildRaidStarted;
        server.OnGuildRaidInfo += OnGuildRaidInfo;
        server.OnStartGuildRaidSuccess += OnStartGuildRaidSuccess;
        server.OnJoinGuildRaidSuccess += OnJoinGuildRaidSuccess;
        server.OnGuildRaidTick += OnGuildRaidTick;
        server.OnRemovedFromGuildRaid += OnRemovedFromGuildRaid;
        server.OnGuildRaidCompleted += OnGuildRaidCompleted;
        server.OnPlayerJoinedGuildRaid += OnPlayerJoinedGuildRaid;
        server.OnPlayerLeftGuildRaid += OnPlayerLeftGuildRaid;
        server.OnGuildRaidLevelInfo += OnGuildRaidLevelInfo;
    }

    /// <summary>Returns the current raid. Logs an error and returns null if there is none, or if its level has no arena.</summary>
    private GuildRaidStatus? RaidToEnter()
    {
        var raid = GetActiveRaidStatus();
        if (raid is { Level: >= 1 and <= GuildRaidStatus.MaxLevel })
            return raid;
        Log.Error(raid is null ? "No active guild raid info found while trying to join raid." : $"There is no arena for raid level {raid.Level}.");
        return null;
    }

    private void OnGuildRaidInfo(GuildRaidInfoData data)
    {
        activeGuildRaidInfo = data;
        OnGuildRaidInfoReceived.Raise();
    }

    private void OnGuildRaidLevelInfo(GuildRaidLevelInfoData data) => RaidDuration = (int)data.Duration;

    private void OnStartGuildRaidSuccess(StartGuildRaidSuccessData data) => activeGuildRaidInfo.RaidStatus = data.RaidStatus;

    private void OnGuildRaidStarted(GuildRaidStartedData data)
    {
        activeGuildRaidInfo.RaidStatus = data.RaidStatus;
        OnGuildRaidStartSuccessReceived.Raise();
        ClanNotification(Clan("clan_raid_started_notification"), ClanNotificationType.Info);
    }

    private void OnJoinGuildRaidSuccess(JoinGuildRaidSuccessData data)
    {
        activeGuildRaidInfo.RaidStatus = data.RaidStatus;
        attemptingToJoinRaid = RaidToEnter() is not null;
        if (!attemptingToJoinRaid)
        {
            ShowError("join_raid_failed", ST.Text("no_such_raid_level"));
            return;
        }
        removal = null;
        OnGuildRaidJoinSuccessReceived.Raise();
        Hub.StartClanRaid(OnReady);
        // If the hero has died or gone elsewhere in the meantime, leave the raid, so that the player can join again immediately.
        if (Hub.gameMode != GameMode.ClanRaid)
            Server.SendExitGuildRaid();
        // Close the guild window without returning to the page that was open before. That page would cover the fight.
        if (ST.UIManager.footer.OrNull() is { } footer)
        {
            footer.tabIndexBeforeClan = -1;
            footer.BackFromClanPanel();
        }
    }

    private void OnPlayerJoinedGuildRaid(PlayerJoinedGuildRaidData data)
    {
        string id = data.Player.Id;
        if (GetGuildMemberData(id) is not { } member)
            return;
        ClanNotification(id == OwnId ? Clan("you_joined_the_raid") : Clan("player_joined_the_raid", NameOf(member)), ClanNotificationType.Message);
        if (GetActiveRaidStatus() is { } raid)
        {
            raid.PlayerStats.TryAdd(id, data.Player);
            if (!raid.ActivePlayers.Contains(id))
                raid.ActivePlayers.Add(id);
        }
        AddRaidMember(id, data.Player).Forget();
    }

    private void OnPlayerLeftGuildRaid(PlayerLeftGuildRaidData data)
    {
        string id = data.PlayerId;
        if (GetGuildMemberData(id) is not { } member)
            return;
        ClanNotification(id == OwnId ? Clan("you_left_the_raid") : Clan("player_left_the_raid", NameOf(member)), ClanNotificationType.Message);
        if (GetActiveRaidStatus() is { } raid)
        {
            raid.PlayerStats.Remove(id);
            raid.ActivePlayers.Remove(id);
        }
        RemoveRaidMember(id);
    }

    private static void ShowError(string key, string message) => ST.UIManager.ShowError(ST.Text(key, message));
}
