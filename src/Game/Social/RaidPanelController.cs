namespace Game;

/// <summary>The guild's raid before the fight: which boss waits, how it stands, who has fought, and the way in.</summary>
public partial class RaidPanelController : Component
{
    /// <summary>Levels above the best one that can still be looked at.</summary>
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

    /// <summary>How it stands, in a line.</summary>
    public Label inactiveNotification = null!;
    public Label resetText = null!;
    public Slider bossHealthBar = null!;
    public RectTransform raidersContainerParent = null!;
    public SceneObject nobodyHasFought = null!;
    public RectTransform affixContainerParent = null!;
    public CanvasGroup raidersDetailGroup = null!;

    /// <summary>All about one level.</summary>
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

    /// <summary>The highest that the guild has won.</summary>
    [NotAuthored] public uint highestLevel;

    /// <summary>The one that is shown.</summary>
    [NotAuthored] public uint currentLevel;

    private SceneObject? RaycastBlocker;
    private bool SendViewGuildRaidInfoWillOpenRaidersDetail;

    private static GameServerManager? Server => ST.GameServerManager;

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
        raidersDetailGroup.Object.Active = SendViewGuildRaidInfoWillOpenRaidersDetail = false;
        raidersDetailButton.Interactable = true;
        ShowLoading();
        Server?.OnGuildRaidLevelInfo += OnGuildRaidLevelInfo;
        Server?.OnServerTime += OnServerTime;
        Server?.OnError += OnError;
        Guild.OnGuildRaidInfoReceived += OnGuildRaidInfo;
        Guild.OnGuildRaidStartSuccessReceived += OnGuildRaidStartSuccessReceived;
        Guild.OnGuildRaidJoinSuccessReceived += OnGuildRaidJoinSuccessReceived;
        Server?.SendViewGuildRaidInfo();
        ST.UIManager.activeGuildMenu.OrNull()?.ShowHubHeader(false);
    }

    protected override void Deactivated()
    {
        Server?.OnGuildRaidLevelInfo -= OnGuildRaidLevelInfo;
        Server?.OnServerTime -= OnServerTime;
        Server?.OnError -= OnError;
        Guild.OnGuildRaidInfoReceived -= OnGuildRaidInfo;
        Guild.OnGuildRaidStartSuccessReceived -= OnGuildRaidStartSuccessReceived;
        Guild.OnGuildRaidJoinSuccessReceived -= OnGuildRaidJoinSuccessReceived;
        ST.UIManager.activeGuildMenu.OrNull()?.ShowHubHeader(true);
    }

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

    /// <summary>With the day the raid ends.</summary>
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
        // Answers to earlier steps of somebody who leafs through quickly.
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
        bool isItsLevel = raid?.Level == data.RaidLevel;
        long health = isItsLevel ? raid!.Boss.Hp : data.BossMaxHp;
        bossHealthBar.Max = data.BossMaxHp;
        bossHealthBar.Value = health;
        bossHealth.Text = isItsLevel
            ? string.Create(
                TextCulture.Current,
                $"{ST.FormatNumber(health)} / {ST.FormatNumber(data.BossMaxHp)} ({health / (double)Math.Max(1, data.BossMaxHp) * 100:0.0}%)")
            : ST.FormatNumber(data.BossMaxHp);
        // A boss that was beaten once may be called again, and stands there alive, or got away.
        defeatedText.Object.Active = isItsLevel ? health <= 0 : highestLevel >= data.RaidLevel;

        UpdateRaiderDetails();
        ShowState(isItsLevel);
        CheckArrowButtonStates();
    }

    private void ShowState(bool isItsLevel)
    {
        ClearState();
        var info = Guild.GetActiveRaidInfo();
        string state;
        if (info.IsRaidExistOrExpired)
        {
            bool isLeader = Guild.IsGuildLeader() || Guild.IsGuildOfficer(), isNext = currentLevel <= highestLevel + 1;
            startRaidButton.Object.Active = isLeader && isNext;
            raidersDetailButton.Object.Active = isItsLevel;
            state = isItsLevel ? isLeader ? "this_raid_ended_new" : "this_raid_ended"
                : !isLeader ? "waiting_for_leader_or_officer_to_start"
                : isNext ? "rally_your_clan_and_start" : "complete_previous_raid";
        }
        else
        {
            var raid = info.RaidStatus!;
            bool isWon = raid.Boss.Hp <= 0, hasFought = raid.HasFought(GuildController.OwnId ?? "");
            joinRaidButton.Object.Active = isItsLevel && !isWon && !hasFought;
            raidersDetailButton.Object.Active = resetText.Object.Active = isItsLevel;
            state = !isItsLevel ? "raid_isnt_active"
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

    public void OnRewardBondsButtonClick() => ContributionContainerController.TellBonds(rewardBondsButton);

    public void OnRewardXpButtonClick() => ContributionContainerController.TellXp(rewardXpButton);

    // Who has fought.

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

    /// <summary>With fresh figures.</summary>
    public void OpenRaidersDetail()
    {
        raidersDetailButton.Interactable = false;
        SendViewGuildRaidInfoWillOpenRaidersDetail = true;
        Server?.SendViewGuildRaidInfo();
    }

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
        raidersDetailButton.Interactable = true;
        Tweens.Stop(raidersDetailGroup);
        raidersDetailGroup.TweenAlpha(0, 0.4).OnEnd(() => raidersDetailGroup.Object.Active = false);
    }

    // Into the raid.

    public void OnStartRaidButtonClick() =>
        Ask("start", GuildController.Clan("start_raid_confirmation", $"<b>{currentLevel}</b>"), 400, () => Guild.StartGuildRaid(currentLevel));

    public void OnJoinRaidButtonClick() => Ask("join", GuildController.Clan("join_raid_confirmation"), 600, Guild.JoinGuildRaidServer);

    private void Ask(string yes, string question, int height, Action then)
    {
        if (ST.GameplayManager is not { gameMode: GameMode.OpenWorld, gameState: GameState.InGame })
        {
            ST.UIManager.ShowBasicPopUp(ST.Text("i_understand"), ST.Text("error"), GuildController.Clan("join_raid_error_open_world"));
            return;
        }
        ST.UIManager.ShowGenericPopUpForced(
            ST.Text("confirmation"), question,
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Negative),
                new(ST.Text(yes), ButtonGenericTypes.Positive, () =>
                {
                    Unblock();
                    RaycastBlocker = ST.UIManager.ShowGenericLoading(null);
                    RaycastBlocker.Destroy(GuildController.AnswerLimit, realTime: true);
                    then();
                }) { NeedsClick = true },
            ],
            height);
    }

    private void Unblock()
    {
        RaycastBlocker.OrNull()?.Destroy();
        RaycastBlocker = null;
    }

    public void OnGuildRaidStartSuccessReceived()
    {
        Unblock();
        // Whoever else looks at the page may have leafed to another level.
        ViewLevelInfo(Guild.GetActiveRaidStatus()?.Level ?? currentLevel);
    }

    public void OnGuildRaidJoinSuccessReceived()
    {
        Unblock();
        ST.UIManager.activeGuildMenu.OrNull()?.Object.Destroy();
    }

    public void OnError(ErrorData data)
    {
        if (data.Code is ErrorPacketCode.JoinGuildRaidError or ErrorPacketCode.StartGuildRaidError)
            Unblock();
    }
}
