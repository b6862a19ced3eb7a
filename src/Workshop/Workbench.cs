namespace Workshop;

/// <summary>Adds the workshop to the game: its components, scenes and templates.</summary>
public static class Workbench
{
    /// <summary>Call this before any content is loaded.</summary>
    public static void Open()
    {
        Authoring.Register(typeof(RootManager).Assembly);
        Authoring.Register(typeof(Workbench).Assembly);
        ContentFiles.Add(Path.Combine(AppContext.BaseDirectory, "workshop"));
    }

    /// <param name="wishes">Names of enemies, affixes and jewels for the test scene, separated by commas.</param>
    public static void AskFor(string wishes)
    {
        foreach (string wish in wishes.Split(','))
            if (Enum.TryParse<AffixController.AffixType>(wish, out var affix))
                TestGround.AskedAffixes.Add(affix);
            else if (Enum.TryParse<JewelFamily>(wish, out var jewel))
                TestGround.AskedJewels.Add(jewel);
            else if (Enum.TryParse<EnemyType>(wish, out var enemy))
                TestGround.AskedEnemies.Add(enemy);
            else
                Log.Error($"There is no enemy, affix or jewel \"{wish}\".{Nearest.Hint(wish, Enum.GetNames<EnemyType>())}");
    }
}
