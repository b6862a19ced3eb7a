namespace Game;

/// <summary>A drop-down with the languages that guilds speak, each with its flag.</summary>
public partial class LanguageDropdownController : Component
{
    /// <summary>The first entry stands for no particular language.</summary>
    public bool addGlobalOption;

    /// <summary>None: the global entry.</summary>
    [NotAuthored] public IngameLanguage? selectedLanguage;

    private List<IngameLanguage> languages = [];

    public event Action? OnSelectedLanguageChange;

    // Screens may ask before their window has opened.
    private DropDown _dropdown => field ??= Fill(Get<DropDown>()!);

    private int First => addGlobalOption ? 1 : 0;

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
        list.Value = index + First;
        selectedLanguage = language;
        OnSelectedLanguageChange?.Invoke();
    }

    public IngameLanguage GetLanguageKeyByIndex(int index) => languages[index];

    public void OnDropdownValueChanged(int index)
    {
        selectedLanguage = index < First ? null : GetLanguageKeyByIndex(index - First);
        OnSelectedLanguageChange?.Invoke();
    }

    private DropDown Fill(DropDown list)
    {
        var shown = ST.UIManager.languagePresentationData;
        var ordered = shown.GetOrderedLanguagePresentations();
        languages = [.. ordered.Select(static entry => entry.Key)];
        List<DropDownOption> options = [.. ordered.Select(entry => new DropDownOption(shown.GetLanguageTitleWithFlag(entry.Key)))];
        if (addGlobalOption)
            options.Insert(0, new($"<sprite name=\"{shown.GetWorldFlagTag()}\"> Global"));
        list.Options = options;
        selectedLanguage = addGlobalOption ? null : IngameLanguage.English;
        if (!addGlobalOption)
            list.SetSilently(languages.IndexOf(IngameLanguage.English));
        list.Changed.Add(OnDropdownValueChanged);
        return list;
    }
}

/// <summary>A drop-down with the languages of the game's own texts. The choice holds for this device.</summary>
public partial class LanguageDropdownControllerLocaleSetter : Component
{
    private const string Chosen = "Language";

    [NotAuthored] public List<string> _locales = [];
    private DropDown _dropdown = null!;

    /// <summary>At the start of the game, before any text is shown.</summary>
    public static void Restore()
    {
        if (Preferences.GetString(Chosen) is { Length: > 0 } chosen && StringTables.Languages.Contains(chosen))
            StringTables.Language = chosen;
    }

    protected override void Created()
    {
        _dropdown = Get<DropDown>()!;
        // The one with accents is for whoever tests the texts. Who finds it chosen on his device needs the way back.
        _locales = [.. StringTables.Languages.Where(
            static language => language != StringTables.TestLanguage || language == StringTables.Language
                || ST.SaveManager.playerAccountData.IsTestAccount())];
        var shown = ST.UIManager.languagePresentationData;
        _dropdown.Options = [.. _locales.Select(
            locale => new DropDownOption(Enum.TryParse<IngameLanguage>(locale, out var language) ? shown.GetLanguageTitleWithFlag(language) : locale))];
        SetDropdownToCurrentLocale();
        _dropdown.Changed.Add(OnDropdownValueChanged);
        // One language leaves nothing to choose: its whole line goes.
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
        Preferences.SetString(Chosen, _locales[index]);
    }
}
