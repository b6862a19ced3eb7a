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
        // Managers are declared as never null, so the compiler doesn't warn about missing ones.
        Log.ExceptionWritten += static exception =>
        {
            if (exception.GetBaseException() is NullReferenceException)
                Log.Warning("Some managers are missing in the viewer. If the code above uses one, check it with OrNull: ST.GameplayManager.OrNull()?.");
        };
    }

    /// <summary>Chooses what <see cref="TestGround"/> adds to the test scene.</summary>
    /// <param name="names">Names of enemies, affixes and jewels, separated by commas.</param>
    public static void SetUpFight(string names)
    {
        foreach (string name in names.Split(','))
            if (Enum.TryParse<AffixController.AffixType>(name, out var affix))
                TestGround.ChosenAffixes.Add(affix);
            else if (Enum.TryParse<JewelFamily>(name, out var jewel))
                TestGround.ChosenJewels.Add(jewel);
            else if (Enum.TryParse<EnemyType>(name, out var enemy))
                TestGround.ChosenEnemies.Add(enemy);
            else
                Log.Error($"There is no enemy, affix or jewel \"{name}\".{Nearest.Hint(name, Enum.GetNames<EnemyType>())}");
    }
}
