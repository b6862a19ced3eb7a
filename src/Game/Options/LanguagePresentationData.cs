namespace Game;

/// <summary>Flags, names and order of the languages.</summary>
[DataFolder("looks/languages")]
public class LanguagePresentationData : DataAsset
{
    public OrderedDictionary<IngameLanguage, LanguagePresentation> _languagePresentations = [];

    /// <summary>Shown if no particular language is selected.</summary>
    public Sprite worldFlag = Sprite.Icon("FlagWorld");

    public sealed class LanguagePresentation
    {
        /// <summary>Not used by the game.</summary>
        public Sprite flag = Sprite.Icon("Flag");

        /// <summary>Name of the language, in the language itself.</summary>
        public string languageTitle = "";

        /// <summary>Name of the flag's icon in the sprite tags of texts.</summary>
        public string textIconTag = "";

        public int orderId;

        /// <summary>Identifies the string tables of the language.</summary>
        public string languageCode = "";
    }

    public LanguagePresentation GetLanguagePresentation(IngameLanguage language) =>
        _languagePresentations.TryGetValue(language, out var own) ? own : _languagePresentations[IngameLanguage.English];

    /// <summary>Not used by the game.</summary>
    public OrderedDictionary<IngameLanguage, LanguagePresentation> GetLanguagePresentations() => _languagePresentations;

    public List<KeyValuePair<IngameLanguage, LanguagePresentation>> GetOrderedLanguagePresentations() =>
        [.. _languagePresentations.OrderBy(static entry => entry.Value.orderId)];

    public string GetLanguageTitleWithFlag(IngameLanguage language)
    {
        var presentation = _languagePresentations[language];
        return $"<sprite name=\"{presentation.textIconTag}\"> {presentation.languageTitle}";
    }

    /// <summary>Not used by the game.</summary>
    public LanguagePresentation? GetPresentationByCode(string code) =>
        _languagePresentations.Values.FirstOrDefault(presentation => presentation.languageCode.Equals(code, StringComparison.OrdinalIgnoreCase));

    /// <summary>Not used by the game.</summary>
    public Sprite GetWorldFlag() => worldFlag;

    public string GetWorldFlagTag() => "worldFlag";
}
