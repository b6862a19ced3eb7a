namespace Game;

/// <summary>How languages are shown: flag, own name, place in lists.</summary>
[DataFolder("looks/languages")]
public partial class LanguagePresentationData : DataAsset
{
    public OrderedDictionary<IngameLanguage, LanguagePresentation> _languagePresentations = [];

    /// <summary>Stands for no particular language.</summary>
    public Sprite worldFlag = Sprite.Icon("FlagWorld");

    public sealed class LanguagePresentation
    {
        public Sprite flag = Sprite.Icon("Flag");

        /// <summary>In the language itself.</summary>
        public string languageTitle = "";

        /// <summary>The flag among the inline pictures of texts.</summary>
        public string textIconTag = "";

        public int orderId;

        /// <summary>The code of its string tables.</summary>
        public string languageCode = "";
    }

    public LanguagePresentation GetLanguagePresentation(IngameLanguage language) =>
        _languagePresentations.TryGetValue(language, out var own) ? own : _languagePresentations[IngameLanguage.English];

    public OrderedDictionary<IngameLanguage, LanguagePresentation> GetLanguagePresentations() => _languagePresentations;

    public List<KeyValuePair<IngameLanguage, LanguagePresentation>> GetOrderedLanguagePresentations() =>
        [.. _languagePresentations.OrderBy(static entry => entry.Value.orderId)];

    public string GetLanguageTitleWithFlag(IngameLanguage language)
    {
        var shown = _languagePresentations[language];
        return $"<sprite name=\"{shown.textIconTag}\"> {shown.languageTitle}";
    }

    public LanguagePresentation? GetPresentationByCode(string code) =>
        _languagePresentations.Values.FirstOrDefault(shown => shown.languageCode.Equals(code, StringComparison.OrdinalIgnoreCase));

    public Sprite GetWorldFlag() => worldFlag;

    public string GetWorldFlagTag() => "worldFlag";
}
