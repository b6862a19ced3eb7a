using Newtonsoft.Json.Linq;

namespace Game;

// Requests to the server, with one method for each kind. To get the answer, send them with Ask. Requests that can't be sent are dropped.
// Don't change a record after passing it to one of these methods, because it is serialized later on another thread.
public partial class GameServerManager
{
    private void Send(PacketType type, PacketRecord? data = null) => SendPacket(new Packet { Type = type, Data = data });

    // Requests about the connection, the save and the account.

    public void Ping() => Send(PacketType.GetServerTime, new GetServerTimeData { Auto = true });

    public void SendGetPlayerStatus() => Send(PacketType.GetPlayerStatus);

    /// <param name="saveData">The whole save as JSON.</param>
    /// <param name="OnSentSuccess">Called when the save has been sent. The server may still refuse it.</param>
    /// <param name="OnSentFail">Called with an error message if the save couldn't be sent.</param>
    /// <param name="OnAnswer">Receives whether the server has stored the save. Not called if the server doesn't answer although the connection lasts.</param>
    public void SendSaveGame(string saveData, Action? OnSentSuccess = null, Action<string>? OnSentFail = null, Action<bool>? OnAnswer = null) =>
        SendSaveGameAsync(saveData, OnSentSuccess, OnSentFail, OnAnswer).Forget();

    private async Task SendSaveGameAsync(string saveData, Action? OnSentSuccess, Action<string>? OnSentFail, Action<bool>? OnAnswer)
    {
        JToken save;
        try
        {
            save = await Task.Run(() => RawJson(saveData));
        }
        catch (Exception e)
        {
            Log.Error("The save wasn't sent to the server, because it isn't valid: " + e.Message);
            OnSentFail?.Invoke(e.Message);
            OnAnswer?.Invoke(false);
            return;
        }
        int request = Expect(answer => OnAnswer?.Invoke(answer?.Type == PacketType.SaveGameSuccess));
        SendPacket(new Packet { Type = PacketType.SaveGame, Data = new SaveGameData { SaveData = save }, Request = request }, OnSentSuccess, OnSentFail);
    }

    /// <param name="purchasedProductReceipt">The store's receipt. It is only sent if it is valid JSON.</param>
    public void SendPurchaseEvent(string purchasedProductReceipt) =>
        SendPurchaseEventAsync(purchasedProductReceipt).Forget();

    private async Task SendPurchaseEventAsync(string purchasedProductReceipt)
    {
        JToken receipt;
        try
        {
            receipt = await Task.Run(() => RawJson(purchasedProductReceipt));
        }
        catch (Exception e)
        {
            Log.Warning("The purchase receipt wasn't sent to the server, because it isn't valid: " + e.Message);
            return;
        }
        Send(PacketType.ProductPurchased, new PurchaseData { receipt = receipt });
    }

    public void SendGetGameFeatures() => Send(PacketType.GetGameFeatures);

    public void SendGetDiscordToken(Action? OnSentSuccess = null, Action<string>? OnSentFail = null) =>
        SendPacket(new Packet { Type = PacketType.ViewDiscordToken }, OnSentSuccess, OnSentFail);

    // Requests about mail.

    public void SendInboxMenuPacket() => Send(PacketType.ViewInbox);

    public void SendMailReadPacket(string messageId) => Send(PacketType.ReadInboxMessage, new ReadInboxMessageData { MessageId = messageId });

    public void SendMailRewardClaimPacket(string messageId) => Send(PacketType.PickupInboxLoot, new PickupInboxLootData { MessageId = messageId });

    public void SendDeleteMailPacket(string messageId) => Send(PacketType.DeleteInboxMessage, new DeleteInboxMessageData { MessageId = messageId });

    // Requests for leaderboards, inspecting players and guilds, and searches.

    public void SendViewLeaderboard(string leaderboardId, LeaderboardPeriod period) =>
        Send(PacketType.ViewLeaderboard, new ViewLeaderboardData { LeaderboardId = leaderboardId, Period = period });

    public void SendUpdateLeaderboardScore(string leaderboardId, int score, LeaderboardSpec? spec = null) =>
        Send(PacketType.AddLeaderboardScore, new LeaderBoardUpdateData { LeaderboardId = leaderboardId, Score = score, Spec = spec });

    public void GetLeaderboardScoreData(string leaderboardId, LeaderboardPeriod period) =>
        Send(PacketType.GetLeaderboardScore, new GetLeaderboardScoreData { LeaderboardId = leaderboardId, Period = period });

    public void SendPlayerInspect(string playerId) => Send(PacketType.GetPlayerInspect, new GetPlayerInspectData { PlayerId = playerId });

    public void SendGuildInspect(string guildId) => Send(PacketType.GetGuildInspect, new GetGuildInspectData { GuildId = guildId });

    /// <param name="guildName">Part of the name, or empty to find guilds with any name.</param>
    public void SendSearchGuild(string? guildName, IngameLanguage? language, bool onlyGuildsWithEmptySlots, bool onlyGuildsWithCloseAttackPower) =>
        Send(PacketType.SearchGuild, new SearchGuildData
        {
            GuildName = string.IsNullOrEmpty(guildName) ? null : guildName,
            GuildLanguage = language,
            OnlyGuildsWithEmptySlots = onlyGuildsWithEmptySlots,
            OnlyGuildsWithCloseAttackPower = onlyGuildsWithCloseAttackPower,
        });

    public void SendSearchPlayer(string playerName) => Send(PacketType.SearchPlayer, new SearchPlayerData { PlayerName = playerName });

    // Requests about guild members and chat.

    public void SendGuildChatMessage(string? message, List<ItemData>? items) =>
        Send(PacketType.GuildChatMessage, new GuildChatMessageData { Message = message, Items = items });

    public void SendCreateGuild(
        string guildName, string abbreviation, string description, uint guildEmblemIndex, uint guildIconIndex, IngameLanguage language) =>
        Send(PacketType.CreateGuild, new CreateGuildData
        {
            GuildName = guildName,
            GuildAbbreviation = abbreviation,
            GuildDescription = description,
            GuildIconIndex = guildIconIndex,
            GuildEmblemIndex = guildEmblemIndex,
            GuildLanguage = language,
        });

    public void SendGuildMenu() => Send(PacketType.ViewGuildMenu);

    public void SendViewGuildInvites() => Send(PacketType.ViewGuildInvites);

    /// <summary>Invites a player. If they have already applied to join the guild, this accepts their application.</summary>
    public void SendGuildInvite(string playerId) => Send(PacketType.SendGuildInvite, new SendGuildInviteData { PlayerId = playerId });

    public void SendAcceptGuildInvite(string guildId) => Send(PacketType.AcceptGuildInvite, new AcceptGuildInviteData { GuildId = guildId });

    public void SendKickGuildMember(string playerId) => Send(PacketType.KickGuildMember, new KickGuildMemberData { PlayerId = playerId });

    public void SendCancelGuildInvite(string playerId) => Send(PacketType.CancelGuildInvite, new CancelGuildInviteData { PlayerId = playerId });

    public void SendGuildApplication(string guildId) => Send(PacketType.SendGuildJoinRequest, new GuildJoinRequestData { GuildId = guildId });

    public void SendViewGuildJoinRequests() => Send(PacketType.ViewGuildJoinRequests);

    public void SendRejectApplication(string playerId) =>
        Send(PacketType.RejectGuildJoinRequest, new RejectGuildJoinRequestData { PlayerId = playerId });

    public void SendGuildChangeMemberRank(string playerId, PlayerGuildRank rank) =>
        Send(PacketType.UpdateGuildMemberRank, new UpdateGuildMemberRankData { PlayerId = playerId, NewRank = rank });

    public void SendLeaveGuild() => Send(PacketType.LeaveGuild);

    public void SendGuildDisband() => Send(PacketType.DisbandGuild);

    // Requests that change guild settings.

    public void SendChangeGuildAbbreviation(string abbreviation) =>
        Send(PacketType.RenameGuildAbbreviation, new RenameGuildAbbreviationData { NewAbbreviation = abbreviation });

    public void SendChangeGuildEmblem(uint newEmblemId) => Send(PacketType.EditGuildEmblem, new EditGuildEmblemData { NewEmblemIndex = newEmblemId });

    public void SendChangeGuildIcon(uint newIconId) => Send(PacketType.EditGuildIcon, new EditGuildIconData { NewIconIndex = newIconId });

    public void SendChangeGuildLanguage(IngameLanguage newLanguage) =>
        Send(PacketType.EditGuildLanguage, new EditGuildLanguageData { NewLanguage = newLanguage });

    public void SendChangeGuildDescription(string description) =>
        Send(PacketType.EditGuildDescription, new EditGuildDescriptionData { NewDescription = description });

    public void SendChangeGuildMinimumAttackPower(uint newMinimumAttackPower) => Send(
        PacketType.UpdateGuildMinimumAttackPower, new UpdateGuildMinimumAttackPowerData { MinimumAttackPower = newMinimumAttackPower });

    // Requests about the guild's economy and raid.

    public void SendGuildContribution(CurrencyType contributionCurrency) =>
        Send(PacketType.SendGuildContribution, new SendGuildContributionData { ContributionCurrency = contributionCurrency });

    public void SendViewGuildContribution() => Send(PacketType.ViewGuildContributions);

    public void SendViewGuildBounties() => Send(PacketType.ViewGuildBounties);

    public void SendViewGuildContributionsMembers() => Send(PacketType.ViewGuildDailyContributionsMembers);

    public void SendAddGuildBoost(GuildBoostPeriod period) => Send(PacketType.AddGuildBoost, new AddGuildBoostData { GuildBoostPeriod = period });

    public void SendViewGuildHistory() => Send(PacketType.ViewGuildHistory);

    public void SendViewGuildRaidInfo() => Send(PacketType.ViewGuildRaidInfo);

    public void SendViewGuildRaidLevelInfo(uint level) =>
        Send(PacketType.ViewGuildRaidLevelInfo, new ViewGuildRaidLevelInfoData { RaidLevel = level });

    public void SendStartGuildRaid(uint level) => Send(PacketType.StartGuildRaid, new StartGuildRaidData { RaidLevel = level });

    public void SendJoinGuildRaid(JoinGuildRaidData joinGuildRaidData) => Send(PacketType.JoinGuildRaid, joinGuildRaidData);

    public void SendUpdatePlayerGuildRaidStatus(UpdatePlayerGuildRaidStatusData updatePlayerGuildRaidStatusData) =>
        Send(PacketType.UpdatePlayerGuildRaidStatus, updatePlayerGuildRaidStatusData);

    public void SendExitGuildRaid() => Send(PacketType.ExitGuildRaid);

    // Reports of progress toward the guild's bounties. The server doesn't answer them.

    public void SendEnemyKilled(EnemiesKilledData enemiesDefeatedData) => Send(PacketType.EnemiesKilled, enemiesDefeatedData);

    public void SendBossKilled() => Send(PacketType.BossKilled);

    public void SendEternalRiftCompleted(uint amount) => Send(PacketType.EternalRiftsCompleted, new EternalRiftsCompletedData { Amount = amount });

    public void SendHeroicRiftCompleted(uint amount) => Send(PacketType.HeroicRiftsCompleted, new HeroicRiftsCompletedData { Amount = amount });

    /// <summary>Sends a copy of the record, because the caller keeps counting in the original.</summary>
    public void SendProfessionPerformCount(ProfessionsPerformedData accumulatedProfessionPerformCountData) => Send(
        PacketType.ProfessionsPerformed, new ProfessionsPerformedData { Professions = new(accumulatedProfessionPerformCountData.Professions) });

    public void SendLabyrinthCompleted() => Send(PacketType.LabyrinthCompleted);

    public void SendOpenWorldTreasureChest(RegionId regionId) =>
        Send(PacketType.OpenWorldTreasureChest, new OpenWorldTreasureChestData { RegionId = regionId });

    public void SendSpendGem(uint amount) => Send(PacketType.SpendGems, new SpendGemsData { Amount = amount });

    public void SendItemUpgrade(uint amount) => Send(PacketType.ItemsUpgraded, new ItemsUpgradedData { Amount = amount });

    public void SendItemRefined() => Send(PacketType.ItemRefined);

    public void SendItemSalvage(uint amount) => Send(PacketType.ItemsSalvaged, new ItemsSalvagedData { Amount = amount });

    public void SendItemForged() => Send(PacketType.ItemForged);
}
