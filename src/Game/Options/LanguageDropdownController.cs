namespace Game;

/// <summary>A drop-down list of the languages that guilds can speak, with their flags.</summary>
public class LanguageDropdownController : Component
{
    /// <summary>Whether the list starts with an entry for no particular language.</summary>
    public bool addGlobalOption;

    /// <summary>Null if the entry for no particular language is selected.</summary>
    [NotAuthored] public IngameLanguage? selectedLanguage;

    private List<IngameLanguage> languages = [];

    public Event OnSelectedLanguageChange = new();

    // Created on first use, because other classes may need it before the window has opened.
    private DropDown _dropdown => field ??= Fill(Get<DropDown>()!);

    private int FirstLanguageIndex => addGlobalOption ? 1 : 0;

    protected override void Created() => _ = _dropdown;

    public void SetLanguage(IngameLanguage language)
    {
        var list = _dropdown;
        int index = languages.IndexOf(language);
        if (index < 0)
        {
            Log.Warning($"Language {language} not found in dropdown options.");
            return;
        }
        list.Value = index + FirstLanguageIndex;
        selectedLanguage = language;
        OnSelectedLanguageChange.Raise();
    }

    public IngameLanguage GetLanguageKeyByIndex(int index) => languages[index];

    public void OnDropdownValueChanged(int index)
    {
        selectedLanguage = index < FirstLanguageIndex ? null : GetLanguageKeyByIndex(index - FirstLanguageIndex);
        OnSelectedLanguageChange.Raise();
    }

    private DropDown Fill(DropDown list)
    {
        var languageData = ST.UIManager.languagePresentationData;
        var ordered = languageData.GetOrderedLanguagePresentations();
        languages = [.. ordered.Select(static entry => entry.Key)];
        List<DropDownOption> options = [.. ordered.Select(entry => new DropDownOption(languageData.GetLanguageTitleWithFlag(entry.Key)))];
        if (addGlobalOption)
            options.Insert(0, new($"<sprite name=\"{languageData.GetWorldFlagTag()}\"> Global"));
        list.Options = options;
        selectedLanguage = addGlobalOption ? null : IngameLanguage.English;
        if (!addGlobalOption)
            list.SetSilently(languages.IndexOf(IngameLanguage.English));
        list.Changed.Add(OnDropdownValueChanged);
        return list;
    }
}

/// <summary>A drop-down list for the language of the game. The selection is stored on the device.</summary>
public class LanguageDropdownControllerLocaleSetter : Component
{
    private const string LanguageKey = "Language";

    [NotAuthored] public List<string> _locales = [];
    private DropDown _dropdown = null!;

    /// <summary>Applies the stored language. Called when the game starts, before any text is shown.</summary>
    public static void Restore()
    {
        if (Preferences.GetString(LanguageKey) is { Length: > 0 } language && StringTables.Languages.Contains(language))
            StringTables.Language = language;
    }

    protected override void Created()
    {
        _dropdown = Get<DropDown>()!;
        // The language with accents is for testing the texts. It is also listed while it is selected, so that players can switch back.
        _locales = [.. StringTables.Languages.Where(
            static language => language != StringTables.TestLanguage || language == StringTables.Language
                || ST.SaveManager.playerAccountData.IsTestAccount())];
        var languageData = ST.UIManager.languagePresentationData;
        _dropdown.Options = [.. _locales.Select(
            locale => new DropDownOption(Enum.TryParse<IngameLanguage>(locale, out var language) ? languageData.GetLanguageTitleWithFlag(language) : locale))];
        SetDropdownToCurrentLocale();
        _dropdown.Changed.Add(OnDropdownValueChanged);
        // With only one language there is nothing to select, so the whole row is hidden.
        Transform.Parent!.Object.Active = _locales.Count > 1;
    }

    public void SetDropdownToCurrentLocale()
    {
        if (_locales.IndexOf(StringTables.Language) is >= 0 and var index)
            _dropdown.SetSilently(index);
    }

    public void OnDropdownValueChanged(int index)
    {
        if (index < 0 || index >= _locales.Count)
        {
            Log.Warning("Invalid dropdown index selected.");
            return;
        }
        StringTables.Language = _locales[index];
        Preferences.SetString(LanguageKey, _locales[index]);
    }
}
