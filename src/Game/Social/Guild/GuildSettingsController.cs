using static Game.GameProgressConfig.GuildSettings;

namespace Game;

/// <summary>Lets the leader change the guild's settings. Other members can leave the guild.</summary>
public class GuildSettingsController : Component
{
    public SceneObject masterGroup = null!;
    public SceneObject memberGroup = null!;
    public Label roleText = null!;
    public TextInput tagInput = null!;
    public TextInput descriptionInput = null!;
    public TextInput minimumPowerInput = null!;
    public LanguageDropdownController languageDropdown = null!;
    public Label tagResult = null!;
    public Label descriptionResult = null!;
    public Label emblemResult = null!;
    public Label languageResult = null!;
    public Label minimumPowerResult = null!;
    public Button saveButton = null!;
    public Button changeEmblemButton = null!;
    public Button disbandButton = null!;
    public Button leaveButton = null!;
    public GuildEmblemController emblemController = null!;
    public ChangeEmblemController changeEmblemControllerPrefab = null!;
    public DisbandGuildController disbandGuildPrefab = null!;

    [NotAuthored] public int currentEmblemId, currentIconId;
    [NotAuthored] public bool isReady;

    private static GameServerManager? Server => ST.GameServerManager.OrNull();

    private static GuildController Guild => ST.GameplayManager.guildController;

    private static GuildData Data => Guild.GetPlayerGuildData()!;

    private uint? MinimumPower => uint.TryParse(minimumPowerInput.Text, System.Globalization.NumberStyles.None, null, out uint power) ? power : null;

    private bool HasNewTag => tagInput.Text != Data.GuildAbbreviation;

    private bool HasNewDescription => descriptionInput.Text != (Data.GuildDescription ?? "");

    private bool HasNewEmblem => currentEmblemId != Data.GuildEmblemIndex;

    private bool HasNewIcon => currentIconId != Data.GuildIconIndex;

    private bool HasNewLanguage => languageDropdown.selectedLanguage is { } language && language != Data.GuildLanguage;

    private bool HasNewPower => MinimumPower is { } power && power != Data.GuildMinimumAttackPowerToApply;

    protected override void Created() => saveButton.Object.Active = masterGroup.Active = memberGroup.Active = false;

    protected override void FirstFrame()
    {
        if (!Guild.IsPlayerInGuild())
            return;
        bool isLeader = Guild.IsGuildLeader();
        roleText.Text = $"{GuildController.Clan("role")}: {GuildController.Clan(isLeader ? "leader" : Guild.IsGuildOfficer() ? "officer" : "member")}";
        masterGroup.Active = isLeader;
        memberGroup.Active = !isLeader;
        if (isLeader)
            SetUpForLeader();
        else
            leaveButton.Click.Add(LeaveGuild);
        isReady = true;
    }

    private void SetUpForLeader()
    {
        foreach (var line in (ReadOnlySpan<Label>)[tagResult, descriptionResult, emblemResult, languageResult, minimumPowerResult])
            line.Text = "";
        saveButton.Click.Add(SaveChanges);
        changeEmblemButton.Click.Add(ChangeEmblem);
        disbandButton.Click.Add(DisbandGuild);
        EmblemChanged((int)Data.GuildEmblemIndex, (int)Data.GuildIconIndex);
        tagInput.CharacterLimit = guildTagLengthMax;
        tagInput.Filter = CreateGuildController.OnlyAlphanumeric;
        descriptionInput.CharacterLimit = guildDescriptionLengthMax;
        tagInput.Text = Data.GuildAbbreviation;
        descriptionInput.Text = Data.GuildDescription ?? "";
        minimumPowerInput.Text = $"{Data.GuildMinimumAttackPowerToApply}";
        foreach (var input in (ReadOnlySpan<TextInput>)[tagInput, descriptionInput, minimumPowerInput])
            input.Changed.Add(_ => CheckForChanges());
        languageDropdown.SetLanguage(Data.GuildLanguage);
        languageDropdown.OnSelectedLanguageChange.While(this, CheckForChanges);
    }

    public void CheckForChanges()
    {
        if (isReady && Guild.IsPlayerInGuild())
            saveButton.Object.Active = HasNewTag || HasNewDescription || HasNewEmblem || HasNewIcon || HasNewLanguage || HasNewPower;
    }

    public void SaveChanges()
    {
        if (HasNewTag)
            Save(tagInput.Text, tagResult, static (server, tag) => server.SendChangeGuildAbbreviation(tag), static (guild, tag) => guild.GuildAbbreviation = tag);
        if (HasNewDescription)
            Save(
                descriptionInput.Text, descriptionResult, static (server, text) => server.SendChangeGuildDescription(text),
                static (guild, text) => guild.GuildDescription = text);
        if (HasNewEmblem)
            Save((uint)currentEmblemId, emblemResult, static (server, id) => server.SendChangeGuildEmblem(id), static (guild, id) => guild.GuildEmblemIndex = id);
        if (HasNewIcon)
            Save((uint)currentIconId, emblemResult, static (server, id) => server.SendChangeGuildIcon(id), static (guild, id) => guild.GuildIconIndex = id);
        if (HasNewLanguage)
            Save(
                languageDropdown.selectedLanguage!.Value, languageResult, static (server, language) => server.SendChangeGuildLanguage(language),
                static (guild, language) => guild.GuildLanguage = language);
        if (HasNewPower)
            Save(
                MinimumPower!.Value, minimumPowerResult, static (server, power) => server.SendChangeGuildMinimumAttackPower(power),
                static (guild, power) => guild.GuildMinimumAttackPowerToApply = power);
    }

    /// <summary>
    /// Asks the server to save a value, and shows the result. The guild controller waits for the answer, so that the guild's data is right even if the page has
    /// been closed.
    /// </summary>
    private void Save<T>(T value, Label result, Action<GameServerManager, T> send, Action<GuildData, T> apply)
    {
        Server?.Ask(Guild, server => send(server, value), OnSaved, OnRefused);

        void OnSaved()
        {
            if (Guild.IsPlayerInGuild())
                apply(Data, value);
            Show(GuildController.Clan("saved_successfully"), true);
        }

        void OnRefused(ErrorData error) => Show($"{GuildController.Clan("failed_to_save")} - {error.Message}", false);

        void Show(string text, bool success)
        {
            if (!IsActiveAndEnabled)
                return;
            SetResultText(result, text, success);
            CheckForChanges();
        }
    }

    public void ChangeEmblem()
    {
        var picker = changeEmblemControllerPrefab.Instantiate(ST.UIManager.activeGuildMenu!.frontOfFooter);
        picker.onAccept = EmblemChanged;
        picker._selectedEmblemId = currentEmblemId;
        picker._selectedIconId = currentIconId;
    }

    public void EmblemChanged(int selectedEmblemId, int selectedIconId)
    {
        currentEmblemId = selectedEmblemId;
        currentIconId = selectedIconId;
        emblemController.SetEmblem(selectedEmblemId);
        emblemController.SetIcon(selectedIconId);
        CheckForChanges();
    }

    public void DisbandGuild() => disbandGuildPrefab.Instantiate(ST.UIManager.activeGuildMenu!.frontOfFooter);

    public void LeaveGuild() => ST.UIManager.ShowGenericPopUpForced(
        ST.Text("leave_clan_title"), ST.Text("leave_clan_desc", RichText.Literal(Data.GuildName)),
        [
            new(ST.Text("cancel"), ButtonGenericTypes.Neutral),
            new(ST.Text("leave"), ButtonGenericTypes.Negative, Leave),
        ]);

    private void Leave() => Guild.Leave(isWaiting => leaveButton.Interactable = !isWaiting);

    public void SetResultText(Label line, string text, bool success)
    {
        Tweens.Stop(line);
        line.Text = text;
        line.Color = success ? new(0, 1, 0, 0) : new(1, 0, 0, 0);
        line.TweenAlpha(1, 0.5);
        line.TweenAlpha(0, 0.5).Delay(5);
    }
}
