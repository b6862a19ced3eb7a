using System.Text.Json;
using Newtonsoft.Json;

namespace Server;

/// <summary>
/// A player's play money: a fixed amount for each date on which they have played. Each date counts only once, so a clock that was wrong for
/// a while makes no difference in the long run.
/// </summary>
internal sealed class Purse
{
    /// <summary>Play money that a player gets for each day of play. It buys about as many gems as the hero finds in a day.</summary>
    public const decimal Allowance = 2;

    public HashSet<DateOnly> Days { get; set => field = value ?? []; } = [];

    public decimal Spent { get; set; }

    [JsonIgnore]
    public decimal Money => Days.Count * Allowance - Spent;

    /// <summary>
    /// Merges a copy of the purse into this one. The days and the amount spent only ever grow, so nothing is lost or counted twice, however
    /// often or late a copy arrives.
    /// </summary>
    /// <param name="maxDays">Maximum number of days after merging.</param>
    public void Merge(Purse copy, int maxDays)
    {
        foreach (var day in copy.Days)
            if (Days.Count < maxDays)
                Days.Add(day);
        Spent = Math.Max(Spent, copy.Spent);
    }
}

/// <summary>Stores the players' play money and payments.</summary>
internal sealed class Purses(Database data)
{
    /// <summary>
    /// Receipts of payments that are already in a save. Kept in memory because a game with a slow connection may still ask for one.
    /// </summary>
    private readonly Dictionary<(string Player, string Transaction), string> closed = [];

    public Purse Of(string player) =>
        data.First("SELECT record FROM purse WHERE player = $1", row => JsonConvert.DeserializeObject<Purse>(row.GetString(0)), player) ?? new();

    public void Set(string player, Purse purse) =>
        data.Run("INSERT OR REPLACE INTO purse (player, record) VALUES ($1, $2)", player, JsonConvert.SerializeObject(purse));

    /// <summary>Records a date on which the player has played. Called with every save, so a date that begins during the game counts, too.</summary>
    public void NoteDay(string player, DateOnly day)
    {
        var purse = Of(player);
        if (purse.Days.Add(day))
            Set(player, purse);
    }

    /// <summary>Returns the receipts of payments that aren't in a save yet, oldest first.</summary>
    public List<string> Open(string player) => data.All("SELECT receipt FROM payment WHERE player = $1 ORDER BY rowid", row => row.GetString(0), player);

    public string? Receipt(string player, string transaction) =>
        data.First("SELECT receipt FROM payment WHERE player = $1 AND id = $2", row => row.GetString(0), player, transaction)
        ?? closed.GetValueOrDefault((player, transaction));

    /// <summary>Stores the receipt of a payment until a save contains the payment.</summary>
    public void StoreReceipt(string player, string transaction, string receipt) =>
        data.Run("INSERT INTO payment (player, id, receipt) VALUES ($1, $2, $3)", player, transaction, receipt);

    /// <summary>Marks the payments that a save contains as delivered.</summary>
    public void Close(string player, JsonElement save)
    {
        var open = data.All("SELECT id, receipt FROM payment WHERE player = $1", row => (Id: row.GetString(0), Receipt: row.GetString(1)), player);
        if (open.Count == 0)
            return;
        var transactions = new SavePart(save)["playerAccountData"]["shopData"]["history"]["transactions"].Items
            .Select(transaction => transaction.Text).ToHashSet();
        foreach (var (id, receipt) in open.Where(payment => transactions.Contains(payment.Id)))
        {
            closed[(player, id)] = receipt;
            data.Run("DELETE FROM payment WHERE player = $1 AND id = $2", player, id);
        }
    }
}
