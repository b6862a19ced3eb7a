namespace Game;

/// <summary>What a fallen hero is told: a line for the blow that was his last. The texts are named after the operation that struck.</summary>
public static class DeathAdvice
{
    /// <summary>From this level on nobody has to be told what the marks on the ground mean.</summary>
    private const int Seasoned = 30;

    private const string Any = "death_", OfBoss = "boss_advice_";

    /// <summary>Nothing for a death that teaches nothing.</summary>
    /// <param name="by">Traps and some flames belong to nobody.</param>
    /// <param name="blow">See <see cref="QVActor.TakeDamage"/>.</param>
    public static string? For(QVActor? by, string blow)
    {
        return Of(by, blow) ?? (ST.GameplayManager.playerLevelController.playerLevel < Seasoned ? ST.Text("respawn_advice_marks") : null);
    }

    private static string? Of(QVActor? by, string blow)
    {
        var boss = by as EnemyBoss ?? ST.GameplayManager.activeBossFight.OrNull();
        if (boss is null)
            return First(Any + blow);
        // What is known of a boss's own blow says more than what holds for all such blows.
        return by is EnemyBoss
            ? First($"{Any}{boss.type}_{blow}", OfBoss + boss.type, Any + blow)
            : First($"{Any}{boss.type}_{(by is Enemy ? "Helpers" : blow)}", Any + blow, OfBoss + boss.type);
    }

    private static string? First(params ReadOnlySpan<string> keys)
    {
        foreach (string key in keys)
            if (StringTables.Has(nameof(LocalizationTable.Generic), key))
                return ST.Text(key);
        return null;
    }
}
