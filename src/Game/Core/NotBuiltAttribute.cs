namespace Game;

/// <summary>
/// Marks a declared member whose body is still to come. It does the neutral thing and calls <see cref="NotBuilt.Report"/>.
/// Whoever builds the member takes the mark off.
/// </summary>
[AttributeUsage(AttributeTargets.All, Inherited = false)]
public sealed class NotBuiltAttribute : Attribute;

/// <summary>Says once for every member still to come that it was called.</summary>
public static class NotBuilt
{
    private static readonly HashSet<string> reported = [];

    public static void Report([System.Runtime.CompilerServices.CallerMemberName] string member = "")
    {
        if (reported.Add(member))
            Console.WriteLine($"[NotBuilt] {member}");
    }
}
