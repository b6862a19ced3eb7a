using System.Numerics;

namespace Game;

/// <summary>Loot that the hero has earned and that falls later: out of a chest, or after a show.</summary>
public sealed class OwedLoot
{
    internal List<LyingLoot> Loot { get; } = [];
}

// A reward is his from the moment its deed counts, whatever becomes of the game until it lies there. So it is drawn at once, and the save keeps
// what is still to fall among the loot on the ground: the next start lays it down around him.
public partial class GameplayManager
{
    private readonly List<OwedLoot> owed = [];

    /// <summary>Takes down what would drop, while a reward is drawn.</summary>
    private (OwedLoot Line, string Why)? noting;

    internal IEnumerable<LyingLoot> Owed => owed.SelectMany(static line => line.Loot);

    /// <summary>Draws a reward whose loot falls later. Count its deed, then call this, then ask for a save, all in one frame.</summary>
    /// <param name="why">A text's key: what the next start names, if the game ends before.</param>
    /// <param name="reward">Drops by <see cref="Drop(CurrencyType, int, Vector3)"/> and its like.</param>
    public OwedLoot Owe(string why, Action reward)
    {
        var line = new OwedLoot();
        noting = (line, why);
        try
        {
            reward();
        }
        finally
        {
            noting = null;
        }
        owed.Add(line);
        return line;
    }

    public bool IsOpen(OwedLoot line) => owed.Contains(line);

    /// <summary>Lays down what is owed, once.</summary>
    public void Pay(OwedLoot line, Vector3 place)
    {
        if (!owed.Remove(line))
            return;
        foreach (var loot in line.Loot)
            Lay(loot, place, exactPos: false);
    }

    /// <summary>He leaves, by whatever way: what is owed to him and what lies here comes with him.</summary>
    public void CollectAll()
    {
        if (!player.Alive())
            return;
        foreach (var line in owed.ToArray())
            Pay(line, player.Transform.Position);
        ItemDropController.TakeAll();
    }

    /// <summary>Part of a reward: falls, or is owed.</summary>
    public void Drop(CurrencyType currency, int amount, Vector3 place)
    {
        if (noting is not var (line, why))
            SpawnCurrency(currency, amount, place);
        else
            line.Loot.Add(new() { type = ItemDropType.Currency, currency = currency, amount = CountDrop(currency, amount), why = why });
    }

    /// <inheritdoc cref="Drop(CurrencyType, int, Vector3)"/>
    public void Drop(int itemId, ItemRank rank, ItemRefinementQuality refinement, Vector3 place)
    {
        if (noting is not var (line, why))
            SpawnItem(itemId, place, rank, 1, refinement);
        else
            line.Loot.Add(new() { type = ItemDropType.Item, itemId = itemId, rank = rank, level = 1, refinement = refinement, why = why });
    }
}
