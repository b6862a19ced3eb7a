using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Engine;

/// <summary>A text style. Labels refer to it by name.</summary>
public sealed class TextStyle
{
    public float Size = 36;
    public FontWeight Font = FontWeight.Bold;
    public Color Color = Color.White;

    /// <summary>Color at the bottom of the letters, or transparent for no gradient.</summary>
    public Color Foot = Color.Transparent;

    /// <summary>Width of the outline as a fraction of the font size.</summary>
    public float Outline = 0.065f;
    public Color OutlineColor = new(0.15f, 0.06f, 0.04f, 0.88f);
    public float LetterSpacing;
    public float LineSpacing = 1;

    /// <summary>Brightness factor for colors set by tags in the text. Lower it for styles used on light backgrounds.</summary>
    public float TagLight = 1;
}

/// <summary>Shape of a panel: a board with rounded corners, or a decoration on or behind such boards.</summary>
public enum PanelShape : byte
{
    Board,
    Ribbon,
    Awning,
    Beam,
    Cloud,
    Wheel,
}

/// <summary>How a panel is painted: with a soft shadow, a two-tone rim, a gradient on its body and light along the inner top edge.</summary>
public sealed class PanelRecipe
{
    public float Radius = 30;
    public float Rim = 4;
    public float Shadow = 14;
    public float ShadowAlpha = 0.5f;
    public Color Top, Bottom, RimTop, RimBottom;

    /// <summary>Strength of the light along the inner top edge.</summary>
    public float Light = 0.35f;

    /// <summary>Strength of the gloss on the upper half.</summary>
    public float Gloss;

    /// <summary>Color of a round glow behind the center, or transparent for none.</summary>
    public Color Glow = Color.Transparent;

    /// <summary>Color of rays from the center, or transparent for none. They fade before they reach the corners.</summary>
    public Color Rays = Color.Transparent;

    /// <summary>Color of gems in the corners, connected by a fine line, or transparent for none.</summary>
    public Color Studs = Color.Transparent;

    /// <summary>Colors of a radial gradient from the center outward. If empty, the body has a linear gradient.</summary>
    public Color[] Round = [];

    /// <summary>Center of the radial gradient, as a fraction of the height from the top.</summary>
    public float RoundCenter = 0.5f;

    /// <summary>Radius of the radial gradient as a fraction of the height, or 0 to reach the edges.</summary>
    public float RoundReach;

    /// <summary>The panel's shape. Shapes other than boards use the same colors, but are painted at their actual size, not as nine-slice images.</summary>
    public PanelShape Shape;

    /// <summary>Whether the gradient of the body runs from left to right instead of from top to bottom.</summary>
    public bool Across;

    /// <summary>Colors of a wooden frame that replaces the rim, and of its brass corners. Transparent for none.</summary>
    public Color Wood = Color.Transparent, Brass = Color.Transparent;

    /// <summary>Color of the light from a lantern above the center of the top edge, or transparent for none.</summary>
    public Color Lamp = Color.Transparent;

    /// <summary>Height of the wooden planks that form the surface, or 0 for none.</summary>
    public float Planks;

    /// <summary>Color of a fine line along the edge, as on paper or cloth, or transparent for none.</summary>
    public Color Stitch = Color.Transparent;

    /// <summary>Height of the base below a button's face, and how far the face is pressed into it.</summary>
    public float Lip, Sink;
}

/// <summary>Appearance of a button in its different states.</summary>
public sealed class ButtonStyle
{
    public string Panel = "", Pressed = "", Disabled = "";
    public string Text = "Button", SmallText = "ButtonSmall";
}

/// <summary>Colors at the top and the bottom of an icon.</summary>
public readonly record struct Shade(Color Top, Color Bottom);

/// <summary>
/// The appearance of the whole UI, defined in content/ui/theme.json.
/// Other files in the same folder can add icons (<c>{ "icons": { "Anvil": "Anvil:steel" } }</c>), one file for each part of the game.
/// </summary>
public sealed class Theme
{
    private const string File = "ui/theme.json";
    private static Theme? current;
    private readonly Dictionary<string, Color> colors = [];
    private readonly Dictionary<string, TextStyle> texts = [];
    private readonly Dictionary<string, PanelRecipe> panels = [];

    /// <summary>The styles as written in the files, for other styles that are based on them.</summary>
    private readonly Dictionary<(Type, string), JObject> sources = [];
    private readonly Dictionary<string, ButtonStyle> buttons = [];
    private readonly Dictionary<string, Shade> shades = [];
    private readonly Dictionary<string, string> icons = [];
    private readonly Dictionary<string, string> symbols = [];
    private readonly Dictionary<string, string> shapes = [];

    public static Theme Current => current ??= Load();

    public IReadOnlyDictionary<string, TextStyle> Texts => texts;

    public IReadOnlyDictionary<string, ButtonStyle> Buttons => buttons;

    public IReadOnlyDictionary<string, string> Icons => icons;

    /// <summary>
    /// Outlines of the icons, written like SVG paths: 24 × 24 units, y pointing down.
    /// If an icon has several colors, each is written before its part, starting with the background: "#ffffff M1 4H23V20H1Z #d02030 M…".
    /// </summary>
    public IReadOnlyDictionary<string, string> Shapes => shapes;

    /// <summary>Returns a color by name or as "#RRGGBB", optionally with an opacity ("gold/0.5"). If it is unknown, logs an error and returns white.</summary>
    public Color Color(string text) => FindColor(text) ?? Missing("color", text, colors.Keys, Engine.Color.White);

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

    /// <summary>Returns the picture and the shade for the name of an icon.</summary>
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

        // The first shade found applies, so a requested shade overrides the icon's own. Images of 3D models have no shade.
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

    /// <summary>Returns what is wrong with an image's name, or null if the image can be drawn.</summary>
    public string? FaultOf(Sprite sprite)
    {
        if (sprite.Kind == SpriteKind.Panel)
            return panels.ContainsKey(sprite.Name) ? null : $"The theme has no panel \"{sprite.Name}\".{Nearest.Hint(sprite.Name, panels.Keys)}";
        if (sprite.Kind != SpriteKind.Icon)
            return null;
        var (picture, shade) = Resolve(sprite.Name);
        if (!shades.ContainsKey(shade) && FindColor(shade) is null)
            return $"The theme has no shade \"{shade}\".{Nearest.Hint(shade, shades.Keys)}";
        if (picture.StartsWith(ModelPictures.Prefix, StringComparison.Ordinal))
            return picture[ModelPictures.Prefix.Length..] is var key && ModelPictures.Exists(key)
                ? null
                : $"There is no model \"{key}\".{Nearest.Hint(key, Models.Keys)}";
        return shapes.ContainsKey(picture) ? null : $"There is no icon \"{picture}\".{Nearest.Hint(picture, shapes.Keys.Concat(icons.Keys))}";
    }

    /// <summary>Returns the name of the icon for a sprite tag in a text. The tag contains a name or a number.</summary>
    public string Symbol(string name) => symbols.GetValueOrDefault(name) ?? name;

    public Shade Shade(string name)
    {
        if (shades.TryGetValue(name, out var shade))
            return shade;
        if (FindColor(name) is { } color)
            return shades[name] = new(color, color);
        return Missing("shade", name, shades.Keys, new Shade(Engine.Color.White, Engine.Color.White), shades);
    }

    private static T Missing<T>(string kind, string name, IEnumerable<string> names, T replacement, Dictionary<string, T>? store = null)
    {
        Log.Error($"The theme has no {kind} \"{name}\".{Nearest.Hint(name, names)}");
        // Store the replacement, so that the error is logged only once.
        store?.Add(name, replacement);
        return replacement;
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
                Log.Error($"The icon or symbol \"{name}\" in the theme is invalid: {fault}");
        return theme;
    }

    private void Read(JObject root)
    {
        foreach (var (name, value) in Section(root, "colors"))
            colors[name] = FindColor((string)value!) ?? Missing("color", (string)value!, colors.Keys, Engine.Color.White);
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
                throw new JsonException($"Another file already defines the icon, symbol or shape \"{name}\".");
    }

    private static JObject Section(JObject root, string name) => root[name] as JObject ?? [];

    /// <summary>Reads styles. A style can be based on an earlier one: "like": "Window".</summary>
    private void ReadStyles<T>(JObject section, Dictionary<string, T> styles, JsonSerializer serializer)
    {
        foreach (var (name, value) in section)
        {
            var style = (JObject)value!.DeepClone();
            if (style["like"] is { } like)
            {
                if (!sources.TryGetValue((typeof(T), (string)like!), out var parent))
                    throw new JsonException($"The style \"{name}\" is based on \"{like}\", which must be defined before it.");
                style.Remove("like");
                var merged = (JObject)parent.DeepClone();
                merged.Merge(style, new JsonMergeSettings { MergeArrayHandling = MergeArrayHandling.Replace });
                style = merged;
            }
            sources[(typeof(T), name)] = style;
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
