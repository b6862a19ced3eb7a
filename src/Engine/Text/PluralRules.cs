namespace Engine;

/// <summary>Determines which form of a word a number requires. Texts list the forms from the smallest number upward: "одна|две|пять".</summary>
public static class PluralRules
{
    /// <param name="language">English name of the language.</param>
    /// <returns>Index of the form. If the text has fewer forms, its last one applies.</returns>
    public static int FormOf(string language, double number)
    {
        number = Math.Abs(number);
        bool isWhole = number == Math.Floor(number);
        long whole = (long)Math.Min(number, long.MaxValue / 2), last = whole % 10, lastTwo = whole % 100;
        return language switch
        {
            "Chinese" or "Indonesian" or "Japanese" or "Korean" or "Thai" or "Vietnamese" => 0,
            "Armenian" or "French" or "Portuguese" => number < 2 ? 0 : 1,
            "Hindi" or "Persian" => number <= 1 ? 0 : 1,
            "Russian" or "Ukrainian" => !isWhole ? 1 : last == 1 && lastTwo != 11 ? 0 : IsFew() ? 1 : 2,
            "Polish" => !isWhole ? 1 : whole == 1 ? 0 : IsFew() ? 1 : 2,
            "Romanian" => number == 1 ? 0 : !isWhole || whole == 0 || lastTwo is > 0 and < 20 ? 1 : 2,
            "Arabic" => !isWhole ? 5 : whole <= 2 ? (int)whole : lastTwo is >= 3 and <= 10 ? 3 : lastTwo >= 11 ? 4 : 5,
            _ => number == 1 ? 0 : 1,
        };

        bool IsFew() => last is >= 2 and <= 4 && lastTwo is < 12 or > 14;
    }

    /// <summary>Returns the index of the form for an ordinal number: "1st|2nd|3rd|4th". Languages other than English always use the last form.</summary>
    public static int PlaceFormOf(string language, long place) => language != "English" || place % 100 is 11 or 12 or 13
        ? 3
        : (place % 10) switch { 1 => 0, 2 => 1, 3 => 2, _ => 3 };
}
