using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>
/// All texts that players read, from content/texts/TABLE.LANGUAGE.json. The keys in these files are in alphabetical order.
/// Arguments are written as {0}. "{0:plural:diamond|diamonds}" selects the form for a number and "{0:place:st|nd|rd|th}" the ending of an ordinal
/// number, following the rules of the language.
/// </summary>
public static class StringTables
{
    private const string Folder = "texts";
    private static readonly Dictionary<string, Dictionary<string, string>> tables = [];
    private static readonly HashSet<(string, string)> reportedKeys = [];
    private static readonly Dictionary<string, PluralFormat> formats = [];
    private static List<string>? languages;
    private static string language = "English";

    /// <summary>
    /// A pseudo-language for tests: English with accents, and about a third longer.
    /// Text that appears without accents isn't in a string table. Text that is cut off has too little space for other languages.
    /// </summary>
    public const string TestLanguage = "Accents";

    /// <summary>Raised when the language has changed. Visible texts must be looked up again.</summary>
    public static Event LanguageChanged = new();

    /// <summary>Language for texts that are missing in the current language.</summary>
    public static string Fallback { get; set; } = "English";

    /// <summary>Names of all languages with at least one table, and the language for tests.</summary>
    public static IReadOnlyList<string> Languages =>
        languages ??= [.. ContentFiles.List(Folder, ".json").Select(file => Path.GetFileNameWithoutExtension(file).Split('.')[^1]).Distinct()
            .Order(StringComparer.Ordinal), TestLanguage];

    public static string Language
    {
        get => language;
        set
        {
            if (language == value)
                return;
            language = value;
            LanguageChanged.Raise();
        }
    }

    /// <summary>
    /// Returns the text with a key. If there is none, logs an error and returns the key. Without arguments, the text is returned as it is, with its braces.
    /// </summary>
    /// <exception cref="FormatException">The text needs an argument that isn't given, or its braces don't match.</exception>
    public static string Get(string table, string key, params ReadOnlySpan<object?> arguments)
    {
        if (Find(table, key) is not ({ } text, { } ofLanguage))
        {
            if (reportedKeys.Add((table, key)))
                Log.Error($"The text table \"{table}\" has no text \"{key}\".");
            return key;
        }
        if (arguments.IsEmpty)
            return text;
        if (!formats.TryGetValue(ofLanguage, out var format))
            formats[ofLanguage] = format = new(ofLanguage);
        return string.Format(format, text, arguments);
    }

    public static bool Has(string table, string key) => Find(table, key).Text is not null;

    /// <summary>Returns all keys of a table in the current language, for checks.</summary>
    public static IReadOnlyCollection<string> Keys(string table) => Table(table, language).Keys;

    public static void Reload()
    {
        tables.Clear();
        reportedKeys.Clear();
        languages = null;
    }

    /// <summary>Adds a table from text, for tests and tools.</summary>
    public static void Add(string table, string ofLanguage, string json) => tables[$"{table}.{ofLanguage}"] = Read($"{table}.{ofLanguage}", json);

    private static (string? Text, string Language) Find(string table, string key) =>
        Table(table, language).GetValueOrDefault(key) is { } own ? (own, language) : (Table(table, Fallback).GetValueOrDefault(key), Fallback);

    private static Dictionary<string, string> Table(string table, string ofLanguage)
    {
        // This is called hundreds of times per frame, so only create the file name as a string if the table hasn't been read yet.
        var lookup = tables.GetAlternateLookup<ReadOnlySpan<char>>();
        Span<char> name = stackalloc char[table.Length + ofLanguage.Length + 1];
        table.CopyTo(name);
        name[table.Length] = '.';
        ofLanguage.CopyTo(name[(table.Length + 1)..]);
        if (lookup.TryGetValue(name, out var cachedTable))
            return cachedTable;
        if (ofLanguage == TestLanguage)
            return tables[name.ToString()] = Table(table, Fallback).ToDictionary(static text => text.Key, static text => WithAccents(text.Value));
        string file = $"{Folder}/{table}.{ofLanguage}.json";
        return tables[name.ToString()] = File.Exists(ContentFiles.PathOf(file)) && ContentFiles.ReadText(file) is { } json ? Read(file, json) : [];
    }

    private static Dictionary<string, string> Read(string file, string json)
    {
        var texts = new Dictionary<string, string>(StringComparer.Ordinal);
        try
        {
            foreach (var (key, value) in JObject.Parse(json, new JsonLoadSettings { DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error }))
                texts[key] = (string?)value ?? "";
        }
        catch (JsonException e)
        {
            Log.Error($"{file}: {e.Message}");
        }
        return texts;
    }

    /// <summary>Converts a text to <see cref="TestLanguage"/>. Tags and arguments stay unchanged, but the forms of a word are converted.</summary>
    private static string WithAccents(string text)
    {
        const string plain = "AEIOUYaeiouycnsz";
        string[] accented = ["Å", "É", "Î", "Ö", "Û", "Ý", "åå", "éé", "îî", "öö", "ûû", "ý", "ç", "ñ", "š", "ž"];
        int tags = 0, braces = 0;
        bool isForm = false;
        return string.Concat(text.Select((c, at) =>
        {
            tags += c == '<' ? 1 : c == '>' ? -1 : 0;
            braces += c == '{' ? 1 : c == '}' ? -1 : 0;
            isForm = braces > 0 && (isForm || c == ':' && (text.AsSpan(0, at).EndsWith(":plural") || text.AsSpan(0, at).EndsWith(":place")));
            return tags <= 0 && (braces <= 0 || isForm) && plain.IndexOf(c) is >= 0 and var i ? accented[i] : c.ToString();
        }));
    }

    /// <summary>Formats values in the current culture, and supports "plural" and "place".</summary>
    private sealed class PluralFormat(string ofLanguage) : IFormatProvider, ICustomFormatter
    {
        private const string Amounts = "plural:", Places = "place:";

        public object? GetFormat(Type? type) => type == typeof(ICustomFormatter) ? this : CultureInfo.CurrentCulture.GetFormat(type!);

        public string Format(string? pattern, object? argument, IFormatProvider? provider)
        {
            bool isPlace = pattern?.StartsWith(Places, StringComparison.Ordinal) == true;
            if (isPlace || pattern?.StartsWith(Amounts, StringComparison.Ordinal) == true)
            {
                var forms = pattern![(isPlace ? Places : Amounts).Length..].Split('|');
                double number = argument is IConvertible amount
                    && double.TryParse(amount.ToString(CultureInfo.InvariantCulture), CultureInfo.InvariantCulture, out double given)
                    ? given
                    : double.NaN;
                int form = isPlace ? PluralRules.PlaceFormOf(ofLanguage, (long)number) : PluralRules.FormOf(ofLanguage, number);
                return forms[double.IsNaN(number) ? ^1 : Math.Min(form, forms.Length - 1)];
            }
            return argument is IFormattable formattable ? formattable.ToString(pattern, CultureInfo.CurrentCulture) : argument?.ToString() ?? "";
        }
    }
}

/// <summary>The culture used to format numbers in texts and to read number fields.</summary>
public static class TextCulture
{
    /// <summary>A format that is the same on all devices, for tests and checked screenshots: "1,234.5" and "37%".</summary>
    public static readonly CultureInfo Fixed = MakeFixed();

    public static CultureInfo Current
    {
        get => CultureInfo.CurrentCulture;
        set
        {
            CultureInfo.CurrentCulture = value;
            CultureInfo.DefaultThreadCurrentCulture = value;
        }
    }

    private static CultureInfo MakeFixed()
    {
        var culture = (CultureInfo)CultureInfo.InvariantCulture.Clone();
        culture.NumberFormat.PercentPositivePattern = 1;
        culture.NumberFormat.PercentNegativePattern = 1;
        return CultureInfo.ReadOnly(culture);
    }
}
