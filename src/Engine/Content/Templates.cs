using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>
/// Provides all templates. A template is an XML element that describes a tree of objects with their components and settings.
/// <code>
/// &lt;Object name="Chest" layer="Obstacle"&gt;
///   &lt;BoxCollider size="1 1 1"/&gt;          a component with its fields
///   &lt;HpBar name="Bar" position="0 2 0"/&gt;  another template by its key, with changes
///   &lt;Object name="Lid"/&gt;                  a plain object; for the UI, write Rect
/// &lt;/Object&gt;
/// </code>
/// A file contains a single template, whose key is the file's name, or several in a <c>Templates</c> element, each with a key.
/// </summary>
public static class Templates
{
    private static readonly Dictionary<string, Source> sources = [];
    private static readonly Dictionary<string, SceneObject> built = [];
    private static bool scanned;

    private sealed record Source(string File, XElement Element);

    /// <summary>Keys of all templates.</summary>
    public static IReadOnlyCollection<string> Keys
    {
        get
        {
            Scan();
            return sources.Keys;
        }
    }

    /// <summary>Returns the keys of the templates in a file.</summary>
    public static IReadOnlyList<string> KeysOf(string file)
    {
        Scan();
        return [.. sources.Where(s => s.Value.File == file).Select(s => s.Key)];
    }

    public static bool Exists(string key)
    {
        Scan();
        return sources.ContainsKey(key);
    }

    /// <summary>Returns the template with a key, which is always the same instance. If there is none, logs an error and returns null.</summary>
    public static SceneObject? Get(string key)
    {
        if (built.TryGetValue(key, out var template))
            return template;
        Scan();
        if (!sources.TryGetValue(key, out var source))
        {
            Log.Error($"There is no template \"{key}\".{Nearest.Hint(key, sources.Keys)}");
            return null;
        }
        return new TemplateBuilder(source.File).Build(source.Element, key, root => built[key] = root);
    }

    /// <summary>Discards all templates, so that the files are read again. For the viewer and tests.</summary>
    public static void Reload()
    {
        sources.Clear();
        built.Clear();
        scanned = false;
    }

    /// <summary>Adds templates from the text of a file.</summary>
    public static void Add(string file, string xml)
    {
        XElement root;
        try
        {
            root = XDocument.Parse(xml, LoadOptions.SetLineInfo).Root!;
        }
        catch (XmlException e)
        {
            Log.Error($"{file}:{e.LineNumber}: {e.Message}");
            return;
        }
        if (root.Name.LocalName != "Templates")
        {
            Add(Path.GetFileNameWithoutExtension(file), file, root);
            return;
        }
        foreach (var element in root.Elements())
            if (element.Attribute("key")?.Value is { } key)
                Add(key, file, element);
            else
                Log.Error($"{file}:{Line(element)}: A template in <Templates> needs a `key`.");
    }

    private static void Add(string key, string file, XElement element)
    {
        if (!sources.TryAdd(key, new(file, element)))
            Log.Error($"{file}:{Line(element)}: The template \"{key}\" already exists in {sources[key].File}.");
    }

    private static void Scan()
    {
        if (scanned)
            return;
        scanned = true;
        foreach (var file in ContentFiles.List("templates", ".xml"))
            if (ContentFiles.ReadText(file) is { } text)
                Add(file, text);
    }

    internal static int Line(XObject at) => ((IXmlLineInfo)at).LineNumber;
}

/// <summary>Suggests corrections for misspelled names.</summary>
public static class Nearest
{
    /// <summary>Returns " Did you mean `x`?", or an empty string if no known word is similar.</summary>
    public static string Hint(string word, IEnumerable<string> candidates)
    {
        string? best = null;
        int bestDistance = Math.Max(2, word.Length / 3) + 1;
        foreach (string candidate in candidates)
            if (Distance(word.ToLowerInvariant(), candidate.ToLowerInvariant()) is var distance && distance < bestDistance)
            {
                best = candidate;
                bestDistance = distance;
            }
        return best is null ? "" : $" Did you mean `{best}`?";
    }

    private static int Distance(string a, string b)
    {
        if (Math.Abs(a.Length - b.Length) > 6)
            return int.MaxValue;
        var row = new int[b.Length + 1];
        for (int j = 0; j <= b.Length; j++)
            row[j] = j;
        for (int i = 1; i <= a.Length; i++)
        {
            int diagonal = row[0];
            row[0] = i;
            for (int j = 1; j <= b.Length; j++)
            {
                int above = row[j];
                row[j] = Math.Min(Math.Min(above, row[j - 1]) + 1, diagonal + (a[i - 1] == b[j - 1] ? 0 : 1));
                diagonal = above;
            }
        }
        return row[^1];
    }
}
