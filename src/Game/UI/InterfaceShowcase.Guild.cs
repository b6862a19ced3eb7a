using Protocol;

namespace Game;

// The guild's window, with made-up members.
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
                GuildId = name, GuildName = name, GuildAbbreviation = "G" + i, GuildMaster = Someone(i), GuildLevel = 12, GuildMemberCount = (uint)(26 + i), GuildMaxMemberCount = 28,
                GuildEmblemIndex = (uint)i, GuildIconIndex = (uint)i, GuildTotalAttackPower = 812_000, GuildLanguage = (IngameLanguage)(i + 6), GuildMinimumAttackPowerToApply = i == 1 ? 99_000u : 0,
            }),
        ],
    }));

    public void GuildHub() => InGuild(true);

    public void GuildLobby() => InGuild(true, static () => Menu.activePanel!.Get<GuildHubPanelController>()!.ChangeTab(GuildHubPanelController.HubTab.Lobby));

    public void GuildChat() => InGuild(true, static () => Menu.ChangeTab(2));

    public void GuildOptions() => InGuild(true, static () => Menu.ChangeTab(3));

    public void GuildMember() => InGuild(true, static () => Menu.memberManagementPrefab.Instantiate(Menu.frontOfFooter).SetPlayerData(Someone(2)));

    public void GuildApplications() => InGuild(true, () =>
    {
        var window = Menu.ShowApplicationsPanel();
        this.CallAfter(() => window.OnRequests(new() { Requests = [Someone(3), Someone(4)] }), 0.3f);
    });

    public void GuildProfile()
    {
        UI.OpenGuildInspect("");
        this.CallAfter(static () => Scene.FindAll<GuildInspectPanel>().First().OnGuildInspect(new()
        {
            Guild = new()
            {
                GuildName = "Lamplighters", GuildAbbreviation = "LMP", GuildDescription = "We have soup.", GuildProgress = new() { Level = 18, Xp = 1200, XpLimit = 5000 },
                GuildMembers = [.. Enumerable.Range(0, 8).Select(Someone)], GuildMaxMemberCount = 30, GuildLanguage = IngameLanguage.English, GuildTotalAttackPower = 812_000,
            },
        }), 0.6f);
    }

    private void InGuild(bool isMember, Action? then = null)
    {
        var members = Enumerable.Range(0, 8).Select(Someone).ToList();
        (ST.GameplayManager.playerClientData.playerStatusData ??= new()).Guild = !isMember ? null : new()
        {
            GuildId = "lamp", GuildMasterId = GuildController.OwnId ?? "0", GuildName = "Lamplighters", GuildAbbreviation = "LMP", GuildDescription = "We have soup.", GuildLanguage = IngameLanguage.English,
            GuildProgress = new() { Level = 18, Xp = 62_400, XpLimit = 100_000 }, GuildMembers = members, GuildMaxMemberCount = 30, GuildTotalAttackPower = 812_000, GuildPendingJoinRequestCount = 2,
            GuildLastChatMessages =
            [
                new() { id = "1", SenderId = "1", Message = "Who comes to the raid?", Date = new(2026, 12, 5) },
                new() { id = "2", SenderId = GuildController.OwnId ?? "0", Message = "I do.", Date = new(2026, 12, 5) },
                new() { id = "3", SenderId = "2", Message = "<b>Me too, but first I have to find my boots, which somebody has hidden in the lighthouse.", Date = new(2026, 12, 5) },
                new() { id = "4", SenderId = "3", Date = new(2026, 12, 5), Items = [new() { ItemId = 1, ItemGrade = ItemRank.Epic, RankRoll = 1 }, new() { ItemId = 2, ItemGrade = ItemRank.Rare, RankRoll = 1 }] },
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

    private static PublicPlayerDataSmall Someone(int i) => new()
    {
        PlayerId = i == 0 ? GuildController.OwnId ?? "0" : $"{i}", PlayerName = names[i], PlayerLevel = (uint)(90 - i * 4), PlayerAvatarIndex = (uint)i, IsOnline = i < 4, LastLoginDate = new(2026, 12, 1), MaxAttackPower = (uint)(48_000 - i * 900),
        Guild = new() { GuildId = "lamp", GuildRank = i == 0 ? PlayerGuildRank.Master : i == 2 ? PlayerGuildRank.Officer : PlayerGuildRank.Member, GuildContributedXp = (uint)(1200 * i) }, PrestigeLevel = i % 3 == 0 ? i : null,
    };
}
