using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>A kind of text: what labels name as their style.</summary>
public sealed class TextStyle
{
    public float Size = 36;
    public FontWeight Font = FontWeight.Bold;
    public Color Color = Color.White;

    /// <summary>Colour at the letters' feet; transparent = no gradient.</summary>
    public Color Foot = Color.Transparent;

    /// <summary>Width of the outline, as a part of the size.</summary>
    public float Outline = 0.065f;
    public Color OutlineColor = new(0.15f, 0.06f, 0.04f, 0.88f);
    public float LetterSpacing;
    public float LineSpacing = 1;

    /// <summary>Brightness of colours named in the text, for styles that stand on light ground.</summary>
    public float TagLight = 1;
}

/// <summary>What a panel is: a board with round corners, or one of the things that hang on boards and behind them.</summary>
public enum PanelShape : byte
{
    Board,
    Ribbon,
    Awning,
    Beam,
    Cloud,
    Wheel,
}

/// <summary>How a panel is painted: soft shadow, two-tone rim, body gradient, light along the inner top edge.</summary>
public sealed class PanelRecipe
{
    public float Radius = 30;
    public float Rim = 4;
    public float Shadow = 14;
    public float ShadowAlpha = 0.5f;
    public Color Top, Bottom, RimTop, RimBottom;

    /// <summary>Strength of the light along the inner top edge.</summary>
    public float Light = 0.35f;

    /// <summary>Strength of the shine over the upper half.</summary>
    public float Gloss;

    /// <summary>A round light behind the middle.</summary>
    public Color Glow = Color.Transparent;

    /// <summary>Beams from behind the middle, gone before the corners.</summary>
    public Color Rays = Color.Transparent;

    /// <summary>Cut stones in the corners, with a fine line between them.</summary>
    public Color Studs = Color.Transparent;

    /// <summary>Colours of a round gradient over the whole face, from the middle outwards, instead of the body gradient.</summary>
    public Color[] Round = [];
    /// <summary>Height of its middle, as a part from above.</summary>
    public float RoundCenter = 0.5f;

    /// <summary>Its radius as a part of the height; 0 = it reaches the edges.</summary>
    public float RoundReach;

    /// <summary>Other shapes than boards take their colours from the same values, and always their whole size.</summary>
    public PanelShape Shape;

    /// <summary>The body's colours run from left to right.</summary>
    public bool Across;

    /// <summary>The rim becomes four rails of wood, with corners of brass.</summary>
    public Color Wood = Color.Transparent, Brass = Color.Transparent;

    /// <summary>Light of a lantern that hangs above the middle of the upper edge.</summary>
    public Color Lamp = Color.Transparent;

    /// <summary>Height of the boards that make the face; 0 = none.</summary>
    public float Planks;

    /// <summary>A fine line along the edge, as on paper and cloth.</summary>
    public Color Stitch = Color.Transparent;

    /// <summary>Height of the foot on which a button's face stands, and how far the face has sunk into it.</summary>
    public float Lip, Sink;
}

/// <summary>The looks of a button in its states.</summary>
public sealed class ButtonStyle
{
    public string Panel = "", Pressed = "", Disabled = "";
    public string Text = "Button", SmallText = "ButtonSmall";
}

/// <summary>Two colours of an icon, head and foot.</summary>
public readonly record struct Shade(Color Top, Color Bottom);

/// <summary>
/// What rules all looks: content/ui/theme.json. Further files beside it add pictures of their own
/// (<c>{ "icons": { "Anvil": "Anvil:steel" } }</c>), one for each part of the game.
/// </summary>
public sealed class Theme
{
    private const string File = "ui/theme.json";
    private static Theme? current;
    private readonly Dictionary<string, Color> colors = [];
    private readonly Dictionary<string, TextStyle> texts = [];
    private readonly Dictionary<string, PanelRecipe> panels = [];

    /// <summary>The styles as written, for those that start from them.</summary>
    private readonly Dictionary<(Type, string), JObject> whole = [];
    private readonly Dictionary<string, ButtonStyle> buttons = [];
    private readonly Dictionary<string, Shade> shades = [];
    private readonly Dictionary<string, string> icons = [];
    private readonly Dictionary<string, string> symbols = [];
    private readonly Dictionary<string, string> shapes = [];

    public static Theme Current => current ??= Load();

    /// <summary>Counts up when the theme was read anew.</summary>
    public static int Version { get; private set; }

    public IReadOnlyDictionary<string, TextStyle> Texts => texts;

    public IReadOnlyDictionary<string, ButtonStyle> Buttons => buttons;

    public IReadOnlyDictionary<string, string> Icons => icons;

    /// <summary>
    /// The icons: outlines in the manner of SVG paths, 24 × 24 units, y down.
    /// One of several colours names each before its part, the ground first: "#ffffff M1 4H23V20H1Z #d02030 M…".
    /// </summary>
    public IReadOnlyDictionary<string, string> Shapes => shapes;

    /// <summary>A colour by name or as "#RRGGBB", with an opacity if wanted ("gold/0.5"). Unknown = white and a log line.</summary>
    public Color Color(string text) => FindColor(text) ?? Missing("colour", text, colors.Keys, Engine.Color.White);

    internal Color? FindColor(string text)
    {
        int slash = text.IndexOf('/');
        if (slash >= 0)
            return FindColor(text[..slash]) is { } solid && float.TryParse(text.AsSpan(slash + 1), CultureInfo.InvariantCulture, out float alpha)
                ? solid.WithAlpha(solid.A * alpha)
                : null;
        if (colors.TryGetValue(text, out var named))
            return named;
        return text.StartsWith('#') && Engine.Color.TryParse(text, out var color) ? color : null;
    }

    public TextStyle Text(string style) => texts.TryGetValue(style, out var found) ? found : Missing("text style", style, texts.Keys, new TextStyle(), texts);

    public PanelRecipe Panel(string name) => panels.TryGetValue(name, out var found) ? found : Missing("panel", name, panels.Keys, new PanelRecipe(), panels);

    public ButtonStyle Button(string name) => buttons.TryGetValue(name, out var found)
        ? found
        : Missing("button style", name, buttons.Keys, new ButtonStyle(), buttons);

    /// <summary>The picture and the shade behind a name: a key of the theme, or an icon itself.</summary>
    public (string Picture, Shade Shade) Icon(string name)
    {
        var (picture, shade) = Resolve(name);
        return (picture, Shade(shade));
    }

    private (string Picture, string Shade) Resolve(string name)
    {
        string? shade = null;
        Split();
        if (icons.TryGetValue(name, out var target))
        {
            name = target;
            Split();
        }
        return (name, shade ?? "plain");

        // The shade that was asked for goes before the icon's own; what is painted from a model brings its colours.
        void Split()
        {
            if (name.StartsWith(ModelPictures.Prefix, StringComparison.Ordinal))
                return;
            int colon = name.IndexOf(':');
            if (colon < 0)
                return;
            shade ??= name[(colon + 1)..];
            name = name[..colon];
        }
    }

    /// <summary>What is wrong with a picture's name; null when it can be painted.</summary>
    public string? FaultOf(Sprite sprite)
    {
        if (sprite.Kind == SpriteKind.Panel)
            return panels.ContainsKey(sprite.Name) ? null : $"the theme has no panel \"{sprite.Name}\".{Nearest.Hint(sprite.Name, panels.Keys)}";
        if (sprite.Kind != SpriteKind.Icon)
            return null;
        var (picture, shade) = Resolve(sprite.Name);
        if (!shades.ContainsKey(shade) && FindColor(shade) is null)
            return $"the theme has no shade \"{shade}\".{Nearest.Hint(shade, shades.Keys)}";
        if (picture.StartsWith(ModelPictures.Prefix, StringComparison.Ordinal))
            return picture[ModelPictures.Prefix.Length..] is var key && ModelPictures.Exists(key)
                ? null
                : $"there is no model \"{key}\".{Nearest.Hint(key, Models.Keys)}";
        return shapes.ContainsKey(picture) ? null : $"there is no icon \"{picture}\".{Nearest.Hint(picture, shapes.Keys.Concat(icons.Keys))}";
    }

    /// <summary>The icon behind an inline picture of a text, by name or number.</summary>
    public string Symbol(string name) => symbols.GetValueOrDefault(name) ?? name;

    public Shade Shade(string name)
    {
        if (shades.TryGetValue(name, out var shade))
            return shade;
        if (FindColor(name) is { } color)
            return shades[name] = new(color, color);
        return Missing("shade", name, shades.Keys, new Shade(Engine.Color.White, Engine.Color.White), shades);
    }

    private static T Missing<T>(string kind, string name, IEnumerable<string> known, T instead, Dictionary<string, T>? store = null)
    {
        Log.Error($"The theme has no {kind} \"{name}\".{Nearest.Hint(name, known)}");
        // Said once.
        store?.Add(name, instead);
        return instead;
    }

    private static Theme Load()
    {
        var theme = new Theme();
        foreach (string file in ContentFiles.List("ui", ".json").OrderBy(f => f != File))
            try
            {
                if (ContentFiles.ReadText(file) is { } text)
                    theme.Read(JObject.Parse(text, new JsonLoadSettings { DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error }));
            }
            catch (JsonException e)
            {
                Log.Error($"{file}: {e.Message}");
            }
        foreach (var (name, picture) in theme.icons.Concat(theme.symbols))
            if (theme.FaultOf(Sprite.Icon(picture)) is { } fault)
                Log.Error($"The theme's picture \"{name}\": {fault}");
        return theme;
    }

    private void Read(JObject root)
    {
        foreach (var (name, value) in Section(root, "colors"))
            colors[name] = FindColor((string)value!) ?? Missing("colour", (string)value!, colors.Keys, Engine.Color.White);
        foreach (var (name, value) in Section(root, "shades"))
            shades[name] = new(Color((string)value![0]!), Color((string)value[1]!));
        var serializer = JsonSerializer.Create(new JsonSerializerSettings
        {
            MissingMemberHandling = MissingMemberHandling.Error,
            ObjectCreationHandling = ObjectCreationHandling.Replace,
            Converters = { new ColorConverter(this) },
        });
        ReadStyles(Section(root, "texts"), texts, serializer);
        ReadStyles(Section(root, "panels"), panels, serializer);
        ReadStyles(Section(root, "buttons"), buttons, serializer);
        ReadNames(Section(root, "icons"), icons);
        ReadNames(Section(root, "symbols"), symbols);
        ReadNames(Section(root, "shapes"), shapes);
    }

    private static void ReadNames(JObject section, Dictionary<string, string> names)
    {
        foreach (var (name, value) in section)
            if (!names.TryAdd(name, (string)value!))
                throw new JsonException($"the picture \"{name}\" stands in another file already.");
    }

    private static JObject Section(JObject root, string name) => root[name] as JObject ?? [];

    /// <summary>A style may start from an earlier one: "like": "Window".</summary>
    private void ReadStyles<T>(JObject section, Dictionary<string, T> styles, JsonSerializer serializer)
    {
        foreach (var (name, value) in section)
        {
            var style = (JObject)value!.DeepClone();
            if (style["like"] is { } like)
            {
                if (!whole.TryGetValue((typeof(T), (string)like!), out var parent))
                    throw new JsonException($"{name} is like \"{like}\", which does not stand before it.");
                style.Remove("like");
                var merged = (JObject)parent.DeepClone();
                merged.Merge(style, new JsonMergeSettings { MergeArrayHandling = MergeArrayHandling.Replace });
                style = merged;
            }
            whole[(typeof(T), name)] = style;
            styles[name] = style.ToObject<T>(serializer)!;
        }
    }

    private sealed class ColorConverter(Theme theme) : JsonConverter<Color>
    {
        public override Color ReadJson(JsonReader reader, Type type, Color existing, bool hasExisting, JsonSerializer serializer) =>
            theme.Color((string)reader.Value!);

        public override void WriteJson(JsonWriter writer, Color value, JsonSerializer serializer) => throw new NotSupportedException();
    }
}
