using System.Text.RegularExpressions;
using static Game.GameProgressConfig.GuildSettings;

namespace Game;

/// <summary>The form for founding a guild.</summary>
public partial class CreateGuildController : Component
{
    public ChangeEmblemController changeEmblemControllerPrefab = null!;
    public GuildEmblemController emblemController = null!;
    public TextInput guildNameInput = null!;
    public TextInput guildTagInput = null!;
    public TextInput guildDescriptionInput = null!;
    public GenericPopUpBehaviour popUp = null!;
    public LanguageDropdownController languageDropdown = null!;
    public GenericButton createButton = null!;
    public Button changeEmblemButton = null!;

    [NotAuthored] public int currentEmblemId, currentIconId;

    /// <summary>The page behind the form. It is locked while the form is open.</summary>
    [NotAuthored] public GuildJoinOrCreateController? guildJoinOrCreateController;

    // \z instead of $, because $ would allow a line break at the end.
    [GeneratedRegex(@"^[a-zA-Z0-9 ]*\z")]
    private static partial Regex AlphanumericWithSpacesRegex { get; }

    [GeneratedRegex(@"^[a-zA-Z0-9]*\z")]
    private static partial Regex AlphanumericRegex { get; }

    /// <summary>Filter for text inputs that only accept letters and digits. Returns '\0' for any other character.</summary>
    internal static char OnlyAlphanumeric(string text, char typed) => char.IsAsciiLetterOrDigit(typed) ? typed : '\0';

    protected override void Activated()
    {
        ST.GameplayManager.guildController.OnGuildDataUpdate.While(this, CloseForMember);
        popUp.OnClose.While(this, UnlockPage);
    }

    protected override void FirstFrame()
    {
        changeEmblemButton.Click.Add(ChangeEmblem);
        ShowPrice();
        createButton.SetButtonOnClick(CreateGuild);
        EmblemChanged(0, 0);
        guildNameInput.CharacterLimit = guildNameLengthMax;
        guildTagInput.CharacterLimit = guildTagLengthMax;
        guildTagInput.Filter = OnlyAlphanumeric;
        guildDescriptionInput.CharacterLimit = guildDescriptionLengthMax;
    }

    private void ShowPrice()
    {
        string price = $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(CurrencyType.Gem)}\"> {ST.FormatNumber(guildCreationCost)}";
        bool canAfford = ST.CurrencyManager.GetAmount(CurrencyType.Gem) >= guildCreationCost;
        createButton.SetButtonTitle($"{GuildController.Clan("create_clan")} {(canAfford ? price : $"<color=red>{price}</color>")}");
    }

    public void CreateGuild(bool result)
    {
        if (!result)
            return;
        string name = guildNameInput.Text, tag = guildTagInput.Text, description = guildDescriptionInput.Text;
        // An earlier attempt may have succeeded while the form was still open.
        if (ST.GameplayManager.guildController.IsPlayerInGuild())
            CloseForMember();
        else if (ST.CurrencyManager.GetAmount(CurrencyType.Gem) < guildCreationCost)
            ShowError(ST.Text("cant_afford"), GuildController.Clan("create_cant_afford"), 300);
        else if (name.Length is < guildNameLengthMin or > guildNameLengthMax || !AlphanumericWithSpacesRegex.IsMatch(name))
            ShowError(ST.Text("error"), GuildController.Clan("clan_create_error_name", guildNameLengthMin, guildNameLengthMax));
        else if (tag.Length is < guildTagLengthMin or > guildTagLengthMax || !AlphanumericRegex.IsMatch(tag))
            ShowError(ST.Text("error"), GuildController.Clan("clan_create_error_tag", guildTagLengthMin, guildTagLengthMax));
        else if (description.Length > guildDescriptionLengthMax)
            ShowError(ST.Text("error"), GuildController.Clan("clan_create_error_desc", guildDescriptionLengthMax));
        else
            ST.GameplayManager.guildController.FoundGuild(
                name, tag, description, currentEmblemId, currentIconId, languageDropdown.selectedLanguage ?? IngameLanguage.English, DisableInputFields);
    }

    public void EmblemChanged(int selectedEmblemId, int selectedIconId)
    {
        currentEmblemId = selectedEmblemId;
        currentIconId = selectedIconId;
        emblemController.SetEmblem(selectedEmblemId);
        emblemController.SetIcon(selectedIconId);
    }

    public void DisableInputFields(bool disable)
    {
        guildNameInput.Interactable = guildTagInput.Interactable = guildDescriptionInput.Interactable = changeEmblemButton.Interactable = !disable;
        createButton.SetButtonInteractivity(!disable);
    }

    public void ChangeEmblem()
    {
        var picker = changeEmblemControllerPrefab.Instantiate(Transform);
        picker.onAccept = EmblemChanged;
        picker._selectedEmblemId = currentEmblemId;
        picker._selectedIconId = currentIconId;
    }

    private void UnlockPage() => guildJoinOrCreateController.OrNull()?.UnlockInputs();

    /// <summary>Closes the form if the player is now in a guild, either the new one or one that has accepted an application.</summary>
    private void CloseForMember()
    {
        if (!ST.GameplayManager.guildController.IsPlayerInGuild())
            return;
        popUp.OnClose -= UnlockPage;
        popUp.Close();
        guildJoinOrCreateController.OrNull()?.OnGuildCreated();
    }

    private static void ShowError(string title, string text, int height = 350) => ST.UIManager.ShowBasicPopUp(ST.Text("i_understand"), title, text, height);
}
