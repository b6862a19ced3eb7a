namespace Game;

// Handles the server's messages about the guild.
public partial class GuildController
{
    private const int WeekDays = 7;
    private const int MonthDays = 30;

    /// <summary>
    /// Whether the player's guild wasn't created, because the server refused it or wasn't asked. If the next player status doesn't contain a guild, the player
    /// pays nothing.
    /// </summary>
    private bool isFoundingRefused;

    /// <summary>Whether the next message about leaving the guild answers the player's own request.</summary>
    private bool isLeaving;

    /// <summary>Updates the guild's data, but keeps the chat messages that the game already has.</summary>
    private void OnGuildMenu(GuildData data)
    {
        if (_playerGuildData is { } currentGuild)
        {
            data.GuildLastChatMessages = currentGuild.GuildLastChatMessages;
            _playerGuildData = data;
        }
        OnGuildDataUpdateHandler();
    }

    private void OnJoinGuild(GuildData data)
    {
        _playerGuildData = data;
        PayForGuild();
        OnGuildDataUpdate.Raise();
        ST.UIManager.ShowAnimatedNotification(Clan("you_joined_clan"), Color.Green);
        OnGuildDataUpdateHandler();
        ResetPathOfGrowthBuffs();
        PrepareBounties();
    }

    private void OnGuildCreateSuccess(GuildCreateSuccessData data)
    {
        _playerGuildData = data.Guild;
        // A late answer to an earlier attempt may have cleared this.
        ST.SaveManager.playerAccountData.guildToPay ??= data.Guild.GuildName;
        PayForGuild();
        ResetPathOfGrowthBuffs();
        PrepareBounties();
        OnGuildDataUpdate.Raise();
    }

    /// <summary>
    /// Asks the server to create a guild. Before that, the save records that the player has to pay for it. If the game is closed before the answer arrives,
    /// the player pays at the next start.
    /// </summary>
    /// <param name="showWaiting">See <see cref="GameServerManager.Ask"/>. The wait includes saving.</param>
    public void FoundGuild(
        string name, string tag, string description, int emblem, int icon, IngameLanguage language, Action<bool>? showWaiting = null)
    {
        isFoundingRefused = false;
        ST.SaveManager.playerAccountData.guildToPay = name;
        showWaiting?.Invoke(true);
        ST.SaveManager.SaveBefore(Send, GiveUp);
        // The guild may exist even if the answer was lost.
        this.CallAfter(AskForLostGuild, GameServerManager.AnswerLimit, isTimeScaleDependent: false);

        void Send() => Server.Ask(
            this, server => server.SendCreateGuild(name, tag, description, (uint)emblem, (uint)icon, language),
            refused: OnRefused, showWaiting: showWaiting);

        void OnRefused(ErrorData error)
        {
            // If the server is slow, the player may have asked twice. The second request is refused because the first one has founded the guild.
            if (!IsPlayerInGuild())
                ST.UIManager.ShowBasicPopUp(ST.Text("i_understand"), ST.Text("error"), error.Message, 400);
        }

        void GiveUp()
        {
            showWaiting?.Invoke(false);
            OnFoundingRefused();
        }

        void AskForLostGuild()
        {
            if (ST.SaveManager.playerAccountData.guildToPay is not null && !IsPlayerInGuild())
                Server.SendGetPlayerStatus();
        }
    }

    /// <summary>
    /// Charges the player for the guild they have founded. If the player leads a guild, it must be that one, even if the last attempt had a different
    /// name. Members of other guilds pay nothing. If the player can't afford the price now, it remains due.
    /// </summary>
    private void PayForGuild()
    {
        const int price = GameProgressConfig.GuildSettings.guildCreationCost;
        var account = ST.SaveManager.playerAccountData;
        if (account.guildToPay is null || !IsPlayerInGuild() || IsGuildLeader() && !ST.CurrencyManager.TryPay(CurrencyType.Gem, price))
            return;
        account.guildToPay = null;
        if (!IsGuildLeader())
            return;
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ClanNotification(Clan("successfully_created_a_clan", RichText.Literal(_playerGuildData!.GuildName)), ClanNotificationType.Info);
    }

    /// <summary>
    /// Requests the player's status after an error. An earlier answer may have been lost, so the player may have joined, founded or left a guild without
    /// the game knowing.
    /// </summary>
    private void OnGuildRefused(ErrorData error)
    {
        if (error.Code is not (ErrorPacketCode.GuildCreateError or ErrorPacketCode.JoinGuildError or ErrorPacketCode.GuildMenuError
            or ErrorPacketCode.LeaveGuildError))
            return;
        if (error.Code == ErrorPacketCode.GuildCreateError)
            OnFoundingRefused();
        else
            Server.SendGetPlayerStatus();
    }

    private void OnFoundingRefused()
    {
        isFoundingRefused = true;
        Server.SendGetPlayerStatus();
    }

    /// <param name="showWaiting">See <see cref="GameServerManager.Ask"/>.</param>
    public void Leave(Action<bool>? showWaiting = null) =>
        Server.Ask(this, static server => server.SendLeaveGuild(), () => isLeaving = true, showWaiting: showWaiting);

    /// <summary>The server sends the same message whether the player has left the guild or was removed from it.</summary>
    private void OnLeaveGuild()
    {
        LoseGuild(isLeaving ? "you_left_clan" : "you_were_removed_clan");
        isLeaving = false;
    }

    private void OnGuildDisband() => LoseGuild("you_clan_disbanded");

    private void LoseGuild(string key)
    {
        if (ST.UIManager.activeGuildMenu.OrNull() is { } window)
        {
            window.Object.Destroy();
            ST.UIManager.footer.OrNull()?.BackFromClanPanel();
        }
        ClanNotification($"<color=red>{Clan(key)}</color>", ClanNotificationType.Info);
        _playerGuildData = null;
        OnGuildDataUpdate.Raise();
        RemovePathOfGrowthBuffs();
        CheckForPersonalBounties();
        ST.SaveManager.playerAccountData.ResetStats();
    }

    private void OnNewMemberJoin(GuildPlayerJoinData data)
    {
        ClanNotification(Clan("player_joined_clan", NameOf(data.Player)), ClanNotificationType.Info);
        ReplaceMember(data.Player.PlayerId, data.Player);
        AddGuildMemberData(data.Player);
    }

    private void OnGuildPlayerLeave(GuildPlayerLeaveData data)
    {
        ClanNotification(Clan("player_left_clan", NameOf(GetGuildMemberData(data.PlayerId))), ClanNotificationType.Info);
        ReplaceMember(data.PlayerId, member: null);
        RemoveGuildMemberData(data.PlayerId);
    }

    /// <summary>
    /// Replaces a member in the guild's data, or removes the member if the new data is null. Changing only the list of members isn't enough, because other
    /// messages rebuild it from the guild's data.
    /// </summary>
    private static void ReplaceMember(string playerId, PublicPlayerDataSmall? member)
    {
        if (_playerGuildData is not { } guild)
            return;
        guild.GuildMembers.RemoveAll(other => other.PlayerId == playerId);
        if (member is not null)
            guild.GuildMembers.Add(member);
        guild.GuildTotalAttackPower = guild.GuildMembers.Sum(static other => (long)other.MaxAttackPower);
    }

    private void OnGuildPlayerOnline(GuildPlayerOnlineData data) => SetOnline(data.PlayerId, true);

    private void OnGuildPlayerOffline(GuildPlayerOfflineData data) => SetOnline(data.PlayerId, false);

    private void SetOnline(string playerId, bool isOnline)
    {
        if (GetGuildMemberData(playerId) is not { } member)
            return;
        member.IsOnline = isOnline;
        ClanNotification(Clan(isOnline ? "player_online" : "player_offline", NameOf(member)), ClanNotificationType.Message);
    }

    private void OnGuildMemberRankUpdated(UpdateGuildMemberRankData data)
    {
        if (GetGuildMemberData(data.PlayerId) is not { } member)
            return;
        if (data.NewRank == PlayerGuildRank.Officer)
            ClanNotification(Clan("player_promoted", NameOf(member), Clan("officer")), ClanNotificationType.Info);
        (member.Guild ??= new()).GuildRank = data.NewRank;
        OnGuildMemberRoleUpdate.Raise();
    }

    private void OnNewGuildJoinRequest()
    {
        ClanNotification(Clan("new_application_notification"), ClanNotificationType.Info);
        if (_playerGuildData is not { } guild)
            return;
        guild.GuildPendingJoinRequestCount++;
        OnGuildApplicationCountUpdate.Raise();
    }

    private void OnGuildProgressUpdate(GuildProgressUpdateData data)
    {
        if (_playerGuildData is not { } guild)
            return;
        if (data.Progress.Level > GameProgressConfig.GuildSettings.maxGuildLevel)
            data.Progress = new() { Level = GameProgressConfig.GuildSettings.maxGuildLevel, Xp = 0, XpLimit = 9_999_999 };
        guild.GuildProgress = data.Progress;
        if (!data.LevelUp)
            return;
        ClanNotification(Clan("clan_level_up_msg", data.Progress.Level), ClanNotificationType.Info);
        ST.UIManager.ShowAnimatedNotification(Clan("clan_level_up_title"), Color.Green);
        ResetPathOfGrowthBuffs();
        OnGuildLevelUp.Raise();
        Hub.CalculatePlayerPower();
    }

    /// <summary>Charges the player for a contribution that the server has accepted.</summary>
    private static void OnSendGuildContributionSuccess(GuildContributionSuccessData data) => Settle(
        data.ContributionPeriod, data.ContributionCurrency, data.PlayerContributionCount, data.ContributionCost, data.GuildBondsReward);

    /// <summary>Charges the player for accepted contributions whose answer never arrived, for example because the game was closed.</summary>
    private static void OnContributions(GuildContributionsData data)
    {
        var contributions = ST.SaveManager.playerAccountData.paidContributions;
        bool isKnown = contributions.period > 0;
        foreach (var offer in data.Contributions)
            if (isKnown)
                Settle(data.ContributionPeriod, offer.ContributionCurrency, offer.PlayerContributionCount, offer.ContributionCost, offer.GuildBondsReward);
            else
                contributions.counts[offer.ContributionCurrency] = offer.PlayerContributionCount;
        contributions.period = data.ContributionPeriod;
        // Save the counts before the player's first contribution. Otherwise that one would count as paid if the game were closed right after it.
        if (!isKnown)
            ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    /// <summary>
    /// Charges the player for contributions that haven't been paid yet, and grants their guild bonds. Both are saved together with the number of paid
    /// contributions.
    /// </summary>
    private static void Settle(uint period, CurrencyType currency, uint contributionCount, uint cost, uint bonds)
    {
        var contributions = ST.SaveManager.playerAccountData.paidContributions;
        if (contributions.period != period)
        {
            contributions.period = period;
            contributions.counts = [];
        }
        uint paidCount = contributions.counts.GetValueOrDefault(currency);
        long dueCount = Math.Min((long)contributionCount - paidCount, ST.CurrencyManager.GetAmount(currency) / Math.Max(1, cost));
        if (dueCount <= 0 || !ST.CurrencyManager.TryPay(currency, dueCount * cost))
            return;
        ST.CurrencyManager.AddAmount(CurrencyType.ClanBond, dueCount * bonds);
        contributions.counts[currency] = paidCount + (uint)dueCount;
        ST.SaveManager.SaveAll_Local(isForced: true);
    }

    private void OnGuildContributionUpdate(GuildContributionUpdateData data)
    {
        if (GetGuildMemberData(data.PlayerId) is { } member)
            (member.Guild ??= new()).GuildContributedXp += data.GuildContributedXp;
    }

    private void OnGuildBoosted(GuildBoostedData data)
    {
        if (_playerGuildData is not { } guild)
            return;
        guild.GuildBoostEndDate = data.GuildBoostEndDate;
        ST.UIManager.AddNotification(Clan("clan_boosted"), NotificationType.Clan);
        OnGuildDataUpdate.Raise();
        int days = data.GuildBoostPeriod == GuildBoostPeriod.Monthly ? MonthDays : WeekDays;
        if (GetGuildMemberData(data.PlayerId) is { } member)
            ClanNotification(Clan("player_boosted_clan", NameOf(member), days), ClanNotificationType.Message);
    }

    private void OnGuildChatMessageRelay(GuildChatMessageRelayData data)
    {
        if (!inChatMenu)
        {
            string sender = GetGuildMemberData(data.SenderId) is { } member ? $"[{NameOf(member)}]" : "";
            ClanNotification(
                data.Items is { Count: > 0 } items
                    ? Clan("player_linked_items_in_chat", sender, items.Count)
                    : $"{sender}: {RichText.Literal(data.Message ?? "")}",
                ClanNotificationType.Message);
        }
        if (_playerGuildData is not { } guild)
            return;
        guild.GuildLastChatMessages.Add(data);
        OnNewGuildMessage.Raise(data);
    }
}
