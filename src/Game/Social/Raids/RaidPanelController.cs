namespace Game;

/// <summary>Shows the guild's raid before the fight: its boss, its progress and its participants. Members can start or join the raid here.</summary>
public class RaidPanelController : Component
{
    /// <summary>Number of levels beyond the highest completed one that players can look at.</summary>
    private const uint LevelsAhead = 19;

    public AffixContainerController affixPrefab = null!;
    public RaiderListItem raiderPrefab = null!;
    public Image bossImage = null!;
    public Image bossShadowUnder = null!;
    public Image bossShadowBehind = null!;
    public Label bossName = null!;
    public Label advisedPower = null!;
    public Label raidLevel = null!;
    public Label bossHealth = null!;
    public Label defeatedText = null!;
    public Label clanBondRewardText = null!;
    public Label clanXpRewardText = null!;

    /// <summary>Describes the state of the raid.</summary>
    public Label inactiveNotification = null!;
    public Label resetText = null!;
    public Slider bossHealthBar = null!;
    public RectTransform raidersContainerParent = null!;
    public SceneObject nobodyHasFought = null!;
    public RectTransform affixContainerParent = null!;
    public CanvasGroup raidersDetailGroup = null!;

    /// <summary>Contains everything about the selected level.</summary>
    public SceneObject group = null!;
    public SceneObject loadingPanel = null!;
    public Button closeRaidersDetailButton = null!;
    public Button closeRaidersDetailButtonBg = null!;
    public Button leftButton = null!;
    public Button rightButton = null!;
    public Button rewardBondsButton = null!;
    public Button rewardXpButton = null!;
    public Button startRaidButton = null!;
    public Button joinRaidButton = null!;
    public Button raidersDetailButton = null!;
    public Button guildRaidLevelLeaderboardButton = null!;

    /// <summary>Highest raid level that the guild has completed.</summary>
    [NotAuthored] public uint highestLevel;

    /// <summary>The selected level.</summary>
    [NotAuthored] public uint currentLevel;

    private SceneObject? RaycastBlocker;
    private bool SendViewGuildRaidInfoWillOpenRaidersDetail;

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    private static GuildController Guild => ST.GameplayManager.guildController;

    protected override void Created()
    {
        startRaidButton.Click.Add(OnStartRaidButtonClick);
        joinRaidButton.Click.Add(OnJoinRaidButtonClick);
        raidersDetailButton.Click.Add(OpenRaidersDetail);
        closeRaidersDetailButton.Click.Add(CloseRaidersDetail);
        closeRaidersDetailButtonBg.Click.Add(CloseRaidersDetail);
        rewardBondsButton.Click.Add(OnRewardBondsButtonClick);
        rewardXpButton.Click.Add(OnRewardXpButtonClick);
        guildRaidLevelLeaderboardButton.Click.Add(static () => ST.UIManager.OpenLeaderboard(LeaderboardDataFactory.guildRaidData));
    }

    protected override void Activated()
    {
        raidersDetailGroup.Object.Active = false;
        ShowLoading();
        Server?.OnGuildRaidLevelInfo.While(this, OnGuildRaidLevelInfo);
        Server?.OnServerTime.While(this, OnServerTime);
        Guild.OnGuildRaidInfoReceived.While(this, OnGuildRaidInfo);
        Guild.OnGuildRaidStartSuccessReceived.While(this, OnGuildRaidStartSuccessReceived);
        Guild.OnGuildRaidJoinSuccessReceived.While(this, OnGuildRaidJoinSuccessReceived);
        Server?.SendViewGuildRaidInfo();
        ST.UIManager.activeGuildMenu.OrNull()?.ShowHubHeader(false);
    }

    protected override void Deactivated() => ST.UIManager.activeGuildMenu.OrNull()?.ShowHubHeader(true);

    public void OnGuildRaidInfo()
    {
        var info = Guild.GetActiveRaidInfo();
        highestLevel = info.HighestCompletedRaidLevel;
        ViewLevelInfo(info.RaidStatus?.Level ?? highestLevel + 1);
        if (!SendViewGuildRaidInfoWillOpenRaidersDetail)
            return;
        SendViewGuildRaidInfoWillOpenRaidersDetail = false;
        OpenRaidersDetailPanel();
    }

    /// <summary>Requests the new day's raid, because raids end at midnight.</summary>
    private void OnServerTime(ServerTimeData data)
    {
        if (group.Active && data.DailyPeriod != Guild.GetActiveRaidInfo().CurrentDailyPeriod)
            Server?.SendViewGuildRaidInfo();
    }

    public void ViewLevelInfo(uint level)
    {
        currentLevel = level;
        ShowLoading();
        Server?.SendViewGuildRaidLevelInfo(level);
    }

    private void ShowLoading()
    {
        loadingPanel.Active = true;
        group.Active = leftButton.Object.Active = rightButton.Object.Active = false;
        ClearState();
    }

    private void ClearState() =>
        startRaidButton.Object.Active = joinRaidButton.Object.Active = raidersDetailButton.Object.Active = resetText.Object.Active = false;

    public void OnGuildRaidLevelInfo(GuildRaidLevelInfoData data)
    {
        // Ignore late answers about levels that the player is no longer looking at.
        if (data.RaidLevel != currentLevel)
            return;
        group.Active = true;
        loadingPanel.Active = false;
        int level = (int)data.RaidLevel;
        var type = GameProgressConfig.GuildSettings.BossCalculator.GetClanBossType(level);
        bossName.Text = EnemyManager.GetEnemyName(type, 1);
        advisedPower.Text = GuildController.Clan("advised_power", $"<sprite name=heroPower> {ST.FormatNumber(data.SuggestedPower)}");
        ST.UIManager.SetSpriteAsync(bossImage, ST.EnemyManager.GetEnemyIconKey(type));
        foreach (var picture in new[] { bossImage, bossShadowBehind, bossShadowUnder })
            picture.TweenAlpha(1, 0.5).From(0);
        affixContainerParent.DestroyAllChildren();
        foreach (var affix in GameProgressConfig.GuildSettings.BossCalculator.GetAffixesForLevel(level))
            affixPrefab.Instantiate(affixContainerParent).SetData(affix);
        clanBondRewardText.Text = $"{data.GuildBondsReward}";
        clanXpRewardText.Text = $"{data.GuildXpReward}";
        raidLevel.Text = GuildController.Clan("raid_level_x", level);

        var raid = Guild.GetActiveRaidStatus();
        bool isRaidLevel = raid?.Level == data.RaidLevel;
        long health = isRaidLevel ? raid!.Boss.Hp : data.BossMaxHp;
        bossHealthBar.Max = data.BossMaxHp;
        bossHealthBar.Value = health;
        bossHealth.Text = isRaidLevel
            ? string.Create(
                TextCulture.Current,
                $"{ST.FormatNumber(health)} / {ST.FormatNumber(data.BossMaxHp)} ({health / (double)Math.Max(1, data.BossMaxHp) * 100:0.0}%)")
            : ST.FormatNumber(data.BossMaxHp);
        // For the level of the current raid, only this raid counts, even if the guild has completed the level before.
        defeatedText.Object.Active = isRaidLevel ? health <= 0 : highestLevel >= data.RaidLevel;

        UpdateRaiderDetails();
        ShowState(isRaidLevel);
        CheckArrowButtonStates();
    }

    private void ShowState(bool isRaidLevel)
    {
        ClearState();
        var info = Guild.GetActiveRaidInfo();
        string state;
        if (info.IsRaidExistOrExpired)
        {
            bool isLeader = Guild.IsGuildLeader() || Guild.IsGuildOfficer(), isNext = currentLevel <= highestLevel + 1;
            startRaidButton.Object.Active = isLeader && isNext;
            raidersDetailButton.Object.Active = isRaidLevel;
            if (isRaidLevel)
                state = isLeader ? "this_raid_ended_new" : "this_raid_ended";
            else if (isLeader)
                state = isNext ? "rally_your_clan_and_start" : "complete_previous_raid";
            else
                state = "waiting_for_leader_or_officer_to_start";
        }
        else
        {
            var raid = info.RaidStatus!;
            bool isWon = raid.Boss.Hp <= 0, hasFought = raid.HasFought(GuildController.OwnId ?? "");
            joinRaidButton.Object.Active = isRaidLevel && !isWon && !hasFought;
            raidersDetailButton.Object.Active = resetText.Object.Active = isRaidLevel;
            state = !isRaidLevel ? "raid_isnt_active"
                : isWon ? "boss_defeated_view_raider_info"
                : hasFought ? "already_participated"
                : "ready_for_battle_join_the_raid";
        }
        inactiveNotification.Text = GuildController.Clan(state);
    }

    public void CheckArrowButtonStates()
    {
        Set(leftButton, currentLevel > 1, currentLevel - 1);
        Set(rightButton, currentLevel < highestLevel + LevelsAhead, currentLevel + 1);

        void Set(Button arrow, bool isShown, uint level)
        {
            arrow.Click.Clear();
            arrow.Object.Active = isShown;
            arrow.Click.Add(() => ViewLevelInfo(level));
        }
    }

    public void OnRewardBondsButtonClick() => ContributionContainerController.ExplainBonds(rewardBondsButton);

    public void OnRewardXpButtonClick() => ContributionContainerController.ExplainXp(rewardXpButton);

    public void UpdateRaiderDetails()
    {
        raidersContainerParent.DestroyAllChildren();
        nobodyHasFought.Active = true;
        if (Guild.GetActiveRaidStatus() is not { } raid)
            return;
        int rank = 0;
        foreach (var (id, record) in raid.PlayerStats.OrderByDescending(static entry => entry.Value.TotalDamage))
            if (Guild.GetGuildMemberData(id) is { } member)
                raiderPrefab.Instantiate(raidersContainerParent).SetData(
                    ++rank, member.PlayerName, record.TotalDamage, (int)member.PlayerAvatarIndex,
                    (float)(record.TotalDamage / (double)Math.Max(1, raid.Boss.MaxHp)),
                    id, record.Hp < 2, (int)record.SecondsSpentInside - 3, raid.ActivePlayers.Contains(id));
        nobodyHasFought.Active = rank == 0;
    }

    /// <summary>Requests current data, and then opens the list of participants.</summary>
    public void OpenRaidersDetail() => Server?.Ask(
        this, static server => server.SendViewGuildRaidInfo(), () => SendViewGuildRaidInfoWillOpenRaidersDetail = true,
        showWaiting: isWaiting => raidersDetailButton.Interactable = !isWaiting);

    public void OpenRaidersDetailPanel()
    {
        raidersDetailGroup.Object.Active = raidersDetailGroup.Interactable = true;
        raidersDetailGroup.Transform.SetAsLastSibling();
        Tweens.Stop(raidersDetailGroup);
        raidersDetailGroup.TweenAlpha(1, 0.4).From(0);
    }

    public void CloseRaidersDetail()
    {
        raidersDetailGroup.Interactable = false;
        Tweens.Stop(raidersDetailGroup);
        raidersDetailGroup.TweenAlpha(0, 0.4).OnEnd(() => raidersDetailGroup.Object.Active = false);
    }

    public void OnStartRaidButtonClick() =>
        Confirm("start", GuildController.Clan("start_raid_confirmation", $"<b>{currentLevel}</b>"), 400, () => Guild.StartGuildRaid(currentLevel, ShowWaiting));

    public void OnJoinRaidButtonClick() => Confirm("join", GuildController.Clan("join_raid_confirmation"), 600, () => Guild.JoinGuildRaidServer(ShowWaiting));

    private void Confirm(string buttonKey, string question, int height, Action onConfirm)
    {
        if (ST.GameplayManager.OrNull() is not { gameMode: GameMode.OpenWorld, gameState: GameState.InGame })
        {
            ST.UIManager.ShowBasicPopUp(ST.Text("i_understand"), ST.Text("error"), GuildController.Clan("join_raid_error_open_world"));
            return;
        }
        ST.UIManager.ShowGenericPopUpForced(
            ST.Text("confirmation"), question,
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Negative),
                new(ST.Text(buttonKey), ButtonGenericTypes.Positive, onConfirm) { NeedsClick = true },
            ],
            height);
    }

    /// <summary>Covers the screen until the server has answered.</summary>
    private void ShowWaiting(bool isWaiting)
    {
        RaycastBlocker.OrNull()?.Destroy();
        RaycastBlocker = isWaiting ? ST.UIManager.ShowGenericLoading(null) : null;
    }

    /// <summary>Shows the level of the new raid. Members who didn't start it may be looking at a different level.</summary>
    public void OnGuildRaidStartSuccessReceived() => ViewLevelInfo(Guild.GetActiveRaidStatus()?.Level ?? currentLevel);

    public void OnGuildRaidJoinSuccessReceived() => ST.UIManager.activeGuildMenu.OrNull()?.Object.Destroy();
}
