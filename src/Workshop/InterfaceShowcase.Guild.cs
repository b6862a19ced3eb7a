using Protocol;

namespace Workshop;

// The guild window, with sample members.
public partial class InterfaceShowcase
{
    private static GuildPanelController Menu => UI.activeGuildMenu!;

    public void GuildEntrance() => UI.OpenClanPanel();

    public void GuildFounding() => InGuild(false, static () => Menu.ShowCreateGuildPanel());

    public void GuildEmblems() => InGuild(false, static () => Menu.ShowCreateGuildPanel().ChangeEmblem());

    public void GuildSearch() => InGuild(false, static () => Menu.ShowJoinGuildPanel().OnSearchGuildResult(new()
    {
        Guilds =
        [
            .. names.Take(5).Select(static (name, i) => new PublicGuildDataSmall
            {
                GuildId = name, GuildName = name, GuildAbbreviation = "G" + i, GuildMaster = SampleMember(i), GuildLevel = 12,
                GuildMemberCount = (uint)(26 + i), GuildMaxMemberCount = 28,
                GuildEmblemIndex = (uint)i, GuildIconIndex = (uint)i, GuildTotalAttackPower = 812_000, GuildLanguage = (IngameLanguage)(i + 6),
                GuildMinimumAttackPowerToApply = i == 1 ? 99_000u : 0,
            }),
        ],
    }));

    public void GuildHub() => InGuild(true);

    public void GuildLobby() => InGuild(true, static () => Menu.activePanel!.Get<GuildHubPanelController>()!.ChangeTab(GuildHubPanelController.HubTab.Lobby));

    public void GuildContributions() => InTab(
        GuildHubPanelController.HubTab.Contributions, static () => Page<GuildContributionPanelController>().OnViewGuildContribution(new()
        {
            Contributions =
            [
                .. contributionCurrencies.Select(static (currency, i) => new GuildContributionData
                {
                    ContributionCurrency = currency, ContributionCost = 25_000, PlayerLimit = 5, PlayerContributionCount = (uint)(i + 1), GuildLimit = 60,
                    GuildContributionCount = (uint)(60 - i * 14), GuildBondsReward = 25, GuildXpReward = 15,
                }),
            ],
        }));

    public void GuildContributors() => InTab(GuildHubPanelController.HubTab.Contributions, static () =>
    {
        Page<GuildContributionPanelController>().OnContributionDetailsButtonClick();
        Page<GuildContributionPanelController>().OnMembers(new()
        {
            Members = [.. Enumerable.Range(0, 8)
                .Select(static i => new DailyGuildMemberContributions { PlayerId = SampleMember(i).PlayerId, Contributions = i == 3
                    ? null
                    : new() { [CurrencyType.Gold] = new() { ContributionCount = (uint)(i % 6) }, [CurrencyType.Gem] = new() { ContributionCount = 5 } } })],
            Limits = contributionCurrencies.ToDictionary(
                static currency => currency, static _ => new GuildDailyContributionLimits { PlayerLimit = 5, GuildXpReward = 15 }),
        });
    });

    public void GuildGrowth() => InTab(GuildHubPanelController.HubTab.PathOfGrowth);

    public void GuildGrowthStep() => InTab(GuildHubPanelController.HubTab.PathOfGrowth, () => this.CallAfter(static () =>
    {
        var page = Page<GuildPathOfGrowthController>();
        page.OpenTooltip(page.Object!.GetAllInChildren<PathOfGrowthSlotController>().First(static slot => slot.level == 17));
    }, 1));

    public void GuildRaidPoster() => InTab(GuildHubPanelController.HubTab.GuildRaid, static () => ShowRaidPoster());

    public void GuildRaiders() => InTab(GuildHubPanelController.HubTab.GuildRaid, static () =>
    {
        ShowRaidPoster();
        Page<RaidPanelController>().OpenRaidersDetailPanel();
    });

    public void GuildShop() => InTab(GuildHubPanelController.HubTab.GuildShop);

    public void GuildBoost() => InGuild(true, static () => UI.ShowClanBoostPromotion());

    public void GuildHistory() => InGuild(true, static () => UI.ShowGuildHistoryPanel(new()
    {
        Logs = [.. names.Select(
            static (name, i) => new GuildHistoryLogMessage
            {
                Text = $"{RichText.Literal(name)} has joined the guild and brought soup for everybody.",
                Date = ZavikTimeManager.ServerTime.AddMinutes(-i * i * 97),
            })],
    }));

    public void GuildDisbanding() => InGuild(true, static () =>
    {
        Menu.ChangeTab(3);
        Menu.activePanel!.Get<GuildSettingsController>()!.DisbandGuild();
    });

    public void GuildLinks() => InGuild(true, static () =>
    {
        Menu.ChangeTab(2);
        Menu.activePanel!.Get<GuildChatPanelController>()!.bagButton.Press();
    });

    public void GuildChat() => InGuild(true, static () => Menu.ChangeTab(2));

    public void GuildOptions() => InGuild(true, static () => Menu.ChangeTab(3));

    public void GuildMember() => InGuild(true, static () => Menu.memberManagementPrefab.Instantiate(Menu.frontOfFooter).SetPlayerData(SampleMember(2)));

    public void GuildApplications() => InGuild(true, () =>
    {
        var window = Menu.ShowApplicationsPanel();
        this.CallAfter(() => window.OnRequests(new() { Requests = [SampleMember(3), SampleMember(4)] }), 0.3f);
    });

    public void GuildProfile()
    {
        UI.OpenGuildInspect("lamp");
        this.CallAfter(static () => Scene.FindAll<GuildInspectPanel>().First().OnGuildInspect(new()
        {
            Guild = new()
            {
                GuildName = "Lamplighters",
                GuildAbbreviation = "LMP",
                GuildDescription = "We have soup.",
                GuildProgress = new() { Level = 18, Xp = 1200, XpLimit = 5000 },
                GuildMembers = [.. Enumerable.Range(0, 8).Select(SampleMember)],
                GuildMaxMemberCount = 30,
                GuildLanguage = IngameLanguage.English,
                GuildTotalAttackPower = 812_000,
            },
        }), 0.6f);
    }

    private void InGuild(bool isMember, Action? then = null)
    {
        var members = Enumerable.Range(0, 8).Select(SampleMember).ToList();
        (ST.GameplayManager.playerClientData.playerStatusData ??= new()).Guild = !isMember ? null : new()
        {
            GuildId = "lamp",
            GuildMasterId = GuildController.OwnId ?? "0",
            GuildName = "Lamplighters",
            GuildAbbreviation = "LMP",
            GuildDescription = "We have soup.",
            GuildLanguage = IngameLanguage.English,
            GuildProgress = new() { Level = 18, Xp = 62_400, XpLimit = 100_000 },
            GuildMembers = members,
            GuildMaxMemberCount = 30,
            GuildTotalAttackPower = 812_000,
            GuildPendingJoinRequestCount = 2,
            GuildLastChatMessages =
            [
                new() { id = "1", SenderId = "1", Message = "Who comes to the raid?", Date = new(2026, 12, 5) },
                new() { id = "2", SenderId = GuildController.OwnId ?? "0", Message = "I do.", Date = new(2026, 12, 5) },
                new()
                {
                    id = "3",
                    SenderId = "2",
                    Message = "<b>Me too, but first I have to find my boots, which somebody has hidden in the lighthouse.",
                    Date = new(2026, 12, 5),
                },
                new() { id = "4", SenderId = "3", Date = new(2026, 12, 5), Items = [new() { ItemId = 1, ItemGrade = ItemRank.Epic, RankRoll = 1 },
                    new() { ItemId = 2, ItemGrade = ItemRank.Rare, RankRoll = 1 }] },
            ],
        };
        ST.GameplayManager.guildController.OnGuildDataUpdateHandler();
        UI.OpenClanPanel();
        this.CallAfter(() =>
        {
            if (isMember)
                Menu.ShowHub();
            if (then is not null)
                this.CallAfter(then, 0.2f);
        }, 0.4f);
    }

    private static readonly CurrencyType[] contributionCurrencies =
        [CurrencyType.Gold, CurrencyType.Gem, CurrencyType.ForgingDust, CurrencyType.Stone, CurrencyType.Oak];

    private static T Page<T>() where T : Component => Menu.activePanel!.GetInChildren<T>()!;

    private void InTab(GuildHubPanelController.HubTab tab, Action? then = null) => InGuild(true, () =>
    {
        Menu.activePanel!.Get<GuildHubPanelController>()!.ChangeTab(tab);
        then?.Invoke();
    });

    private static void ShowRaidPoster()
    {
        var raid = new GuildRaidStatus { Level = 7, DailyPeriod = 9, Boss = new() { Hp = 41_200_000, MaxHp = 96_000_000 } };
        for (int i = 1; i < 6; i++)
            raid.PlayerStats[$"{i}"] = new() { Id = $"{i}", TotalDamage = 22_400_000 / i, Hp = i % 2 == 0 ? 0u : 400, MaxHp = 500, SecondsSpentInside = 41 };
        raid.ActivePlayers.Add("3");
        ST.GameplayManager.guildController.activeGuildRaidInfo = new() { RaidStatus = raid, HighestCompletedRaidLevel = 6, CurrentDailyPeriod = 9 };
        var page = Page<RaidPanelController>();
        page.OnGuildRaidInfo();
        page.OnGuildRaidLevelInfo(new() { RaidLevel = 7, BossMaxHp = 96_000_000, SuggestedPower = 6_800, GuildBondsReward = 240, GuildXpReward = 700 });
    }

    private static PublicPlayerDataSmall SampleMember(int i) => new()
    {
        PlayerId = i == 0 ? GuildController.OwnId ?? "0" : $"{i}",
        PlayerName = names[i],
        PlayerLevel = (uint)(90 - i * 4),
        PlayerAvatarIndex = (uint)i,
        IsOnline = i < 4,
        LastLoginDate = new(2026, 12, 1),
        MaxAttackPower = (uint)(48_000 - i * 900),
        Guild = new()
        {
            GuildId = "lamp",
            GuildRank = i switch { 0 => PlayerGuildRank.Master, 2 => PlayerGuildRank.Officer, _ => PlayerGuildRank.Member },
            GuildContributedXp = (uint)(1200 * i),
        },
        PrestigeLevel = i % 3 == 0 ? i : null,
    };
}
