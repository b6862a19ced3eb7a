namespace Game;

/// <summary>
/// Finds a tip for the player after the hero's death. The keys of the texts contain the name of the method that dealt the damage. If you rename such a method,
/// rename its text as well.
/// </summary>
public static class DeathAdvice
{
    /// <summary>Hero level at which players stop getting the general tip about danger zones.</summary>
    private const int ExperiencedLevel = 30;

    private const string Any = "death_", OfBoss = "boss_advice_";

    /// <summary>Returns the tip, or null if there is none for this death.</summary>
    /// <param name="killer">The actor that killed the hero, or null for hazards such as traps.</param>
    /// <param name="attackName">Name of the method that dealt the damage, see <see cref="QVActor.TakeDamage"/>.</param>
    public static string? For(QVActor? killer, string attackName)
    {
        return Of(killer, attackName) ?? (ST.GameplayManager.playerLevelController.playerLevel < ExperiencedLevel ? ST.Text("respawn_advice_marks") : null);
    }

    private static string? Of(QVActor? killer, string attackName)
    {
        var boss = killer as EnemyBoss ?? ST.GameplayManager.activeBossFight.OrNull();
        if (boss is null)
            return First(Any + attackName);
        // If the boss himself killed the hero, a tip about this boss is more useful than a tip about all attacks with this name.
        return killer is EnemyBoss
            ? First($"{Any}{boss.type}_{attackName}", OfBoss + boss.type, Any + attackName)
            : First($"{Any}{boss.type}_{(killer is Enemy ? "Helpers" : attackName)}", Any + attackName, OfBoss + boss.type);
    }

    private static string? First(params ReadOnlySpan<string> keys)
    {
        foreach (string key in keys)
            if (StringTables.Has(nameof(LocalizationTable.Generic), key))
                return ST.Text(key);
        return null;
    }
}
