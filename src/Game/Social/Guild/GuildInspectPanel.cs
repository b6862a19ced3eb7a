namespace Game;

/// <summary>Shows a guild and lets the player apply to it.</summary>
public class GuildInspectPanel : Component
{
    public GuildEmblemController emblemController = null!;
    public Label guildNameText = null!;
    public Label guildLevelText = null!;
    public Label guildLanguageText = null!;
    public Label guildXpText = null!;
    public Label membersText = null!;
    public Label raidLevelText = null!;
    public Label leaderText = null!;
    public Label clanPowerText = null!;
    public Label clanDescriptionText = null!;
    public Slider guildXpSlider = null!;
    public Button applyButton = null!;
    public Image guildBoostIcon = null!;
    public GuildMemberListItemController memberListItemPrefab = null!;
    public SceneObject allContainer = null!;
    public SceneObject loading = null!;
    public RectTransform membersContainer = null!;
    public RectTransform membersContainerParent = null!;
    public RectTransform[] infoContainers = [];

    private GuildInfoAnimation infoAnimation = null!;
    private string bindGuildId = "";

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    protected override void Created()
    {
        infoAnimation = new(infoContainers, membersContainerParent);
        allContainer.Active = false;
        loading.Active = true;
    }

    protected override void Activated() => AnimateIn();

    public void AnimateIn() => infoAnimation.Play();

    public void InspectGuild(string guildId)
    {
        bindGuildId = guildId;
        Server?.OnGuildInspect.While(this, OnGuildInspect);
        Server?.SendGuildInspect(guildId);
    }

    public void OnGuildInspect(GuildInspectData data)
    {
        var guild = data.Guild;
        // Ignore a late answer that was meant for an earlier window.
        if (guild.GuildMembers.Exists(member => member.Guild is { } other && other.GuildId != bindGuildId))
            return;
        RemoveSubscriptions();
        loading.Active = false;
        allContainer.Active = true;
        AnimateIn();
        emblemController.SetEmblem((int)guild.GuildEmblemIndex);
        emblemController.SetIcon((int)guild.GuildIconIndex);
        guildNameText.Text = RichText.Literal($"{guild.GuildName} [{guild.GuildAbbreviation}]");
        GuildHubPanelController.ShowLevel(guild.GuildProgress, guildLevelText, guildXpText, guildXpSlider);
        guildBoostIcon.Object.Active = guild.GuildBoostEndDate > ZavikTimeManager.ServerTime;
        guildLanguageText.Text = ST.UIManager.languagePresentationData.GetLanguageTitleWithFlag(guild.GuildLanguage);
        leaderText.Text = RichText.Literal(guild.GuildMembers.Find(static m => m.Guild?.GuildRank == PlayerGuildRank.Master)?.PlayerName ?? "");
        membersText.Text = $"{guild.GuildMembers.Count} / {guild.GuildMaxMemberCount}";
        clanPowerText.Text = $"<sprite name=heroPower> {ST.FormatNumber(guild.GuildTotalAttackPower)}";
        clanDescriptionText.Text = RichText.Literal(guild.GuildDescription ?? "");
        raidLevelText.Text = $"{guild.GuildHighestCompletedRaidLevel}";
        membersContainer.DestroyAllChildren();
        foreach (var member in guild.GuildMembers
            .OrderByDescending(static m => m.IsOnline).ThenByDescending(static m => m.Guild?.GuildRank ?? PlayerGuildRank.Member)
            .ThenByDescending(static m => m.PlayerLevel).ThenByDescending(static m => m.MaxAttackPower))
            memberListItemPrefab.Instantiate(membersContainer).SetPlayerData(member, ignoreCanvasGroup: false, readOnly: true);
        applyButton.Click.Clear();
        applyButton.Click.Add(ApplyToGuild);
        applyButton.Interactable = guild.GuildMembers.Count < guild.GuildMaxMemberCount
            && ST.SaveManager.playerAccountData.maxHeroPower >= guild.GuildMinimumAttackPowerToApply
            && !ST.GameplayManager.guildController.IsPlayerInGuild();
    }

    /// <summary>Applies to the guild. The guild controller waits for the answer, so that it is shown even if the player has closed this window.</summary>
    public void ApplyToGuild() => Server?.Ask(
        ST.GameplayManager.guildController, server => server.SendGuildApplication(bindGuildId), OnGuildJoinRequestSuccess, OnError,
        isWaiting => applyButton.Interactable = !isWaiting);

    public void OnGuildJoinRequestSuccess()
    {
        applyButton.Interactable = false;
        Scene.FindAll<SearchGuildResultItemController>().Find(found => found.guildId == bindGuildId)?.ShowApplied(true);
        GuildApplication.ShowSent();
    }

    public void OnError(ErrorData data) => GuildApplication.ShowRefused(data);

    public void RemoveSubscriptions() => Server?.OnGuildInspect -= OnGuildInspect;
}
