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

    /// <summary>Values that the server has been asked to save. The leader may have changed the inputs again before the answer arrives.</summary>
    private (string Tag, string Description, uint Emblem, uint Icon, IngameLanguage Language, uint Power) sent;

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

    protected override void Started()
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
        languageDropdown.OnSelectedLanguageChange += CheckForChanges;
        if (Server is not { } server)
            return;
        server.OnError += OnError;
        server.OnRenameGuildAbbreviationSuccess += OnTagSaved;
        server.OneEditGuildDescriptionSuccess += OnDescriptionSaved;
        server.OnEditGuildEmblemSuccess += OnEmblemSaved;
        server.OnEditGuildIconSuccess += OnIconSaved;
        server.OnEditGuildLanguageSuccess += OnLanguageSaved;
        server.OnEditGuildMinimumAttackPowerSuccess += OnMinimumPowerSaved;
    }

    protected override void Deactivated()
    {
        languageDropdown.OnSelectedLanguageChange -= CheckForChanges;
        if (Server is not { } server)
            return;
        server.OnError -= OnError;
        server.OnRenameGuildAbbreviationSuccess -= OnTagSaved;
        server.OneEditGuildDescriptionSuccess -= OnDescriptionSaved;
        server.OnEditGuildEmblemSuccess -= OnEmblemSaved;
        server.OnEditGuildIconSuccess -= OnIconSaved;
        server.OnEditGuildLanguageSuccess -= OnLanguageSaved;
        server.OnEditGuildMinimumAttackPowerSuccess -= OnMinimumPowerSaved;
    }

    public void CheckForChanges()
    {
        if (isReady && Guild.IsPlayerInGuild())
            saveButton.Object.Active = HasNewTag || HasNewDescription || HasNewEmblem || HasNewIcon || HasNewLanguage || HasNewPower;
    }

    public void SaveChanges()
    {
        sent = (
            tagInput.Text, descriptionInput.Text, (uint)currentEmblemId, (uint)currentIconId,
            languageDropdown.selectedLanguage ?? Data.GuildLanguage, MinimumPower ?? Data.GuildMinimumAttackPowerToApply);
        if (HasNewTag)
            Server?.SendChangeGuildAbbreviation(tagInput.Text);
        if (HasNewDescription)
            Server?.SendChangeGuildDescription(descriptionInput.Text);
        if (HasNewEmblem)
            Server?.SendChangeGuildEmblem((uint)currentEmblemId);
        if (HasNewIcon)
            Server?.SendChangeGuildIcon((uint)currentIconId);
        if (HasNewLanguage)
            Server?.SendChangeGuildLanguage(languageDropdown.selectedLanguage!.Value);
        if (HasNewPower)
            Server?.SendChangeGuildMinimumAttackPower(MinimumPower!.Value);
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

    private void OnTagSaved() => Saved(tagResult, () => Data.GuildAbbreviation = sent.Tag);

    private void OnDescriptionSaved() => Saved(descriptionResult, () => Data.GuildDescription = sent.Description);

    private void OnEmblemSaved() => Saved(emblemResult, () => Data.GuildEmblemIndex = sent.Emblem);

    private void OnIconSaved() => Saved(emblemResult, () => Data.GuildIconIndex = sent.Icon);

    private void OnLanguageSaved() => Saved(languageResult, () => Data.GuildLanguage = sent.Language);

    private void OnMinimumPowerSaved() => Saved(minimumPowerResult, () => Data.GuildMinimumAttackPowerToApply = sent.Power);

    private void Saved(Label line, Action applyChange)
    {
        SetResultText(line, GuildController.Clan("saved_successfully"), true);
        if (Guild.IsPlayerInGuild())
            applyChange();
        CheckForChanges();
    }

    private void OnError(ErrorData data)
    {
        var line = data.Code switch
        {
            ErrorPacketCode.EditGuildDescriptionError => descriptionResult,
            ErrorPacketCode.RenameGuildAbbreviationError => tagResult,
            ErrorPacketCode.EditGuildEmblemError or ErrorPacketCode.EditGuildIconError => emblemResult,
            ErrorPacketCode.UpdateGuildMinimumAttackPowerError => minimumPowerResult,
            ErrorPacketCode.EditGuildLanguageError => languageResult,
            _ => null,
        };
        if (line is not null)
            SetResultText(line, $"{GuildController.Clan("failed_to_save")} - {data.Message}", false);
    }

    public void SetResultText(Label line, string text, bool success)
    {
        Tweens.Stop(line);
        line.Text = text;
        line.Color = success ? new(0, 1, 0, 0) : new(1, 0, 0, 0);
        line.TweenAlpha(1, 0.5);
        line.TweenAlpha(0, 0.5).Delay(5);
    }
}
