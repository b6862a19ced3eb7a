using System.Numerics;

namespace Game;

/// <summary>Loot that the hero has earned, but that appears later, for example when he opens a chest.</summary>
public sealed class OwedLoot
{
    internal List<LyingLoot> Loot { get; } = [];
}

// A reward belongs to the hero as soon as he has earned it, even if the game is closed before the loot appears. The loot is therefore determined immediately
// and saved together with the loot on the ground. The next session places it around him.
public partial class GameplayManager
{
    private readonly List<OwedLoot> owed = [];

    /// <summary>Receives the loot of a reward that is being determined. Null if loot drops normally.</summary>
    private (OwedLoot Entry, string Why)? recording;

    internal IEnumerable<LyingLoot> Owed => owed.SelectMany(static entry => entry.Loot);

    /// <summary>
    /// Determines a reward whose loot appears later. In the same frame, first count what the hero has done to earn it, then call this, then save.
    /// </summary>
    /// <param name="why">Key of a text that names the reason for the reward. The next session shows it if the game is closed before the loot appears.</param>
    /// <param name="reward">Must drop the loot with <see cref="Drop(CurrencyType, int, Vector3)"/> or similar methods.</param>
    public OwedLoot Owe(string why, Action reward)
    {
        var entry = new OwedLoot();
        recording = (entry, why);
        try
        {
            reward();
        }
        finally
        {
            recording = null;
        }
        owed.Add(entry);
        return entry;
    }

    /// <summary>Returns whether the loot hasn't appeared yet.</summary>
    public bool IsOpen(OwedLoot entry) => owed.Contains(entry);

    /// <summary>Places the loot on the ground, unless that has already been done.</summary>
    public void Pay(OwedLoot entry, Vector3 position)
    {
        if (!owed.Remove(entry))
            return;
        foreach (var loot in entry.Loot)
            PlaceLoot(loot, position, exactPos: false);
    }

    /// <summary>Gives the hero all loot that he is still owed or that is on the ground. Called before he leaves the place.</summary>
    public void CollectAll()
    {
        if (!player.Alive())
            return;
        foreach (var entry in owed.ToArray())
            Pay(entry, player.Transform.Position);
        ItemDropController.TakeAll();
    }

    /// <summary>Drops part of a reward, or records it if the loot appears later.</summary>
    public void Drop(CurrencyType currency, int amount, Vector3 position)
    {
        if (recording is not var (entry, why))
            SpawnCurrency(currency, amount, position);
        else
            entry.Loot.Add(new() { type = ItemDropType.Currency, currency = currency, amount = CountDrop(currency, amount), why = why });
    }

    /// <inheritdoc cref="Drop(CurrencyType, int, Vector3)"/>
    public void Drop(int itemId, ItemRank rank, ItemRefinementQuality refinement, Vector3 position)
    {
        if (recording is not var (entry, why))
            SpawnItem(itemId, position, rank, 1, refinement);
        else
            entry.Loot.Add(new() { type = ItemDropType.Item, itemId = itemId, rank = rank, level = 1, refinement = refinement, why = why });
    }
}
