using System.Reflection;
using System.Text.RegularExpressions;

namespace Game;

public partial class QVItem
{
    private const BindingFlags AllMembers = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    [GeneratedRegex("{{(.*?)}}")]
    private static partial Regex Placeholder { get; }

    /// <summary>Replaces the {{placeholders}} of a description with the values of this component's fields, constants and properties.</summary>
    public string GetFormattedDescriptionSpecific(string? description, bool includeGreenColor) =>
        string.IsNullOrEmpty(description) ? "" : Placeholder.Replace(description, match => ValueText(match.Groups[1].Value, includeGreenColor));

    public string GetFormattedDescription() => GetFormattedDescriptionSpecific(ContentDatabase.GetItemDesc(itemId), includeGreenColor: true);

    private string ValueText(string name, bool isGreen)
    {
        var type = GetType();
        string? text = TextOf(type) ?? TextOf(type.BaseType!);
        if (text is not null)
            return text;
        Log.Warning($"Field or property '{name}' not found on {type.Name} or its base types.");
        return "Error";

        string? TextOf(Type holder) =>
            Format(holder.GetField(name, AllMembers)?.GetValue(this)) ?? Format(holder.GetProperty(name, AllMembers)?.GetValue(this));

        string? Format(object? value) => value switch
        {
            string text => text,
            float number => Colored(ST.FormatNumber(number, ignoreDecimalsBelow1k: false)),
            int number => Colored(ST.FormatNumber(number)),
            _ => null,
        };

        string Colored(string number) => isGreen ? $"<color=green>{number}</color>" : number;
    }
}
